# The logger is measured beside it.
find_package(spdlog REQUIRED)
target_link_libraries(framework_bench PRIVATE spdlog::spdlog)

target_sources(framework_bench PRIVATE ${CMAKE_SOURCE_DIR}/tests/support/framework/recording_logger.cpp)
