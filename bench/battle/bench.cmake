# Whole battles are put together as in the tests.
target_sources(
  battle_bench
  PRIVATE ${CMAKE_SOURCE_DIR}/tests/support/battle/whole_battle.cpp
          ${CMAKE_SOURCE_DIR}/tests/support/battle_setup/sample_battle.cpp
          ${CMAKE_SOURCE_DIR}/tests/support/tables/sample_game.cpp
          ${CMAKE_SOURCE_DIR}/tests/support/tables/written_tables.cpp)
