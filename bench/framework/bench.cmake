# The logger is measured beside it.
find_package(spdlog REQUIRED)
target_link_libraries(framework_bench PRIVATE spdlog::spdlog)
