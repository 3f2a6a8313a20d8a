# The whole game of the tests is measured.
find_package(GTest REQUIRED)
foreach(folder application app data_root framework model platform tables)
  file(GLOB sources ${CMAKE_SOURCE_DIR}/tests/support/${folder}/*.cpp)
  list(APPEND support ${sources})
endforeach()
target_sources(app_bench PRIVATE ${support})
target_link_libraries(app_bench PRIVATE GTest::gmock GTest::gtest)
