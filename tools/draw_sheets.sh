#!/usr/bin/env bash
# Draws a sheet for each screen that tests take a picture of. It shows the screen on a phone, on a small phone
# and in a wide window, in English and in another language. The sheets are saved in build/dev/sheets, with a
# list of their flaws in all languages. This takes several minutes.
#   tools/draw_sheets.sh [TEXT]   only from tests whose name contains TEXT
#   SHEETS_LANGUAGE=ru tools/draw_sheets.sh   Russian instead of German beside English
. "$(dirname "$(readlink -f "$0")")/build.sh"
programs=(application account_screens event_screens hero_screens home_screens mode_screens
  progress_screens shop_screens summon_screens battle_scene tutorials cards app)
sheets=$project/build/dev/sheets
build dev "${programs[@]/%/_tests}"
[ -n "${1:-}" ] || rm -rf "$sheets"
mkdir -p "$sheets"

# play PROGRAM PART TEXT: runs one of six parts of a program's tests whose names contain TEXT. PART is a
# number from 0 to 5. The parts run at the same time, since tests that play whole games take long.
play() {
  GTEST_TOTAL_SHARDS=6 GTEST_SHARD_INDEX=$2 SHEETS_LANGUAGE=${SHEETS_LANGUAGE:-de} \
    "$project/build/dev/tests/$1_tests" --gtest_brief=1 --gtest_filter="*$3*" > "$sheets/$1_$2.log" 2>&1 ||
    echo "a test of $1 failed; its log is $sheets/$1_$2.log" >&2
}
export -f play
export project sheets
for program in "${programs[@]}"; do
  for shard in {0..5}; do echo "$program $shard"; done
done | xargs -P "$(nproc)" -L 1 bash -c 'play "$1" "$2" "$0"' "${1:-}"

draw() {
  local x=0 picture size width height
  {
    echo "<svg xmlns='http://www.w3.org/2000/svg' width='1880' height='780'>"
    for picture in "$1"/*.png; do
      width=360 height=780
      case "$picture" in
        *small*) height=640 ;;
        *wide*) width=400 height=225 ;;
      esac
      echo "<image x='$x' width='$width' height='$height' href='$(basename "$1")/$(basename "$picture")'/>"
      x=$((x + width + 10))
    done
    echo "</svg>"
  } > "$1.svg"
  rsvg-convert "$1.svg" -o "$1.png" && rm "$1.svg"
}
export -f draw
find "$sheets" -mindepth 1 -maxdepth 1 -type d -print0 | xargs -0 -P "$(nproc)" -I{} bash -c 'draw "$1"' _ {}
find "$sheets" -mindepth 2 -name flaws.txt -exec grep -H . {} + | sed "s|^$sheets/||" > "$sheets/flaws.txt"
say "$(find "$sheets" -maxdepth 1 -name '*.png' | wc -l) sheets are in $sheets"
