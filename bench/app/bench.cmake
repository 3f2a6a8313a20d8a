# The whole game of the tests is measured.
find_package(GTest REQUIRED)
file(GLOB support ${CMAKE_SOURCE_DIR}/tests/support/application/*.cpp
     ${CMAKE_SOURCE_DIR}/tests/support/platform/*.cpp ${CMAKE_SOURCE_DIR}/tests/support/tables/*.cpp)
target_sources(app_bench PRIVATE ${support})
target_link_libraries(app_bench PRIVATE GTest::gmock GTest::gtest)
