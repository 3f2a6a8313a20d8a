# The logger is compared with spdlog.
find_package(spdlog REQUIRED)
target_link_libraries(framework_bench PRIVATE spdlog::spdlog)
