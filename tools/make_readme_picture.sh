#!/usr/bin/env bash
# Draws docs/game.png: screens of the running game side by side, from pictures that tests save.
. "$(dirname "$(readlink -f "$0")")/build.sh"
build dev application_tests battle_scene_tests
pictures=$project/build/dev/pictures
screens=(home_veteran battle_move_1 heroes_deck mode_tower "event_Wheel of Plenty")
cd "$project"
build/dev/tests/battle_scene_tests --gtest_brief=1 --gtest_filter='BattlePanel*' &&
  build/dev/tests/application_tests --gtest_brief=1 \
    --gtest_filter='HomeTest*:HeroesTest*:ModesTest*:EventsTest.Look' || fail "a test failed"
width=250
height=$((width * 16 / 9))
{
  echo "<svg xmlns='http://www.w3.org/2000/svg' width='$((width * ${#screens[@]}))' height='$height'>"
  for i in "${!screens[@]}"; do
    echo "<image x='$((i * width + 4))' width='$((width - 8))' height='$height' href='${screens[$i]}.png'/>"
  done
  echo "</svg>"
} > "$pictures/game.svg"
rsvg-convert "$pictures/game.svg" -o "$project/docs/game.png"
