# The services of the model's tests are measured.
find_package(GTest REQUIRED)
foreach(layer app_contract data_root framework model tables)
  file(GLOB support ${CMAKE_SOURCE_DIR}/tests/support/${layer}/*.cpp)
  target_sources(ui_bench PRIVATE ${support})
endforeach()
target_link_libraries(ui_bench PRIVATE GTest::gmock GTest::gtest)
