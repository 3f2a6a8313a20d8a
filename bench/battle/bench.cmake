# Whole battles are put together as in the tests.
target_sources(battle_bench PRIVATE ${CMAKE_SOURCE_DIR}/tests/support/battle/whole_battle.cpp)
