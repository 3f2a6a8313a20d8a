# Shared by ./run and ./test: installs missing packages, configures and builds a preset.
# Every failure ends with one clear line and a non-zero exit code.

project=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd -P)

say() {
  echo "$(basename "$0"): $*" >&2
}

fail() {
  say "$*"
  unlock
  exit 1
}

# fail_with LOG MESSAGE: a full disk is the reason for whatever else went wrong, or what root has built here.
fail_with() {
  local free foreign
  free=$(df --output=avail "$project/build" | tail -n 1)
  if [ "$free" -lt 1000 ] || grep -qs 'No space left on device' "$1"; then
    fail "the disk is full"
  fi
  if [ ! -w "$1" ] || grep -qs 'Permission denied' "$1"; then
    foreign=$(find "$project/build" ! -type l ! -user "$EUID" ! -writable -print -quit 2> /dev/null)
    [ -z "$foreign" ] || fail "cannot write to $foreign, which belongs to $(stat -c %U "$foreign");" \
      "as root: chown -R $(id -un) '$project/build'"
  fi
  fail "$2"
}

# Runs a tool in the project's folder. Its words are searched later, so they are English.
tool() {
  (cd "$project" && LC_ALL=C.UTF-8 "$@")
}

install_packages() {
  local list=$project/tools/packages.txt log=$project/build/packages.log missing as_root=() is_waiting=
  mapfile -t missing < <(grep -vxFf <(xargs dpkg-query -W -f '${db:Status-Status} ${Package}\n' \
    < "$list" 2> /dev/null | sed -n 's/^installed //p') "$list")
  [ ${#missing[@]} -eq 0 ] && return
  if ! command -v apt-get > /dev/null; then
    hint="there is no apt-get to install what Debian calls ${missing[*]}"
    # Other systems can't tell which they have, so there it is only said when something fails.
    command -v dpkg-query > /dev/null && say "$hint" && hint=
    return 0
  fi
  if [ "$(id -u)" -ne 0 ]; then
    { command -v sudo > /dev/null && sudo -p '[sudo] password for %p, to install packages: ' true; } ||
      fail "packages are missing; as root: apt-get install ${missing[*]}"
    as_root=(sudo)
  fi
  say "installing ${missing[*]}"
  # Builds of other presets may want the same at the same time.
  until { tool flock -o /var/lib/dpkg "${as_root[@]}" apt-get update -qq &&
    tool flock -o /var/lib/dpkg "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
      apt-get install -y -qq --no-install-recommends "${missing[@]}"; } > "$log" 2>&1; do
    # apt-get's own option for waiting, DPkg::Lock::Timeout, doesn't cover all of its locks.
    grep -q '^E: Could not get lock' "$log" ||
      fail_with "$log" "could not install ${missing[*]}: $(grep -m1 '^E:' "$log" || tail -n 1 "$log")"
    [ -n "$is_waiting" ] || say "waiting for another installation of packages"
    is_waiting=1
    sleep 2
  done
}

# Somebody's home may be read-only, and then the compiler cache would fail each compilation.
find_cache() {
  local folder
  folder=$(ccache --get-config cache_dir 2> /dev/null)
  { mkdir -p "$folder" && [ -w "$folder" ]; } 2> /dev/null ||
    export CCACHE_DIR=$project/build/ccache
}

# A build folder that came along when the checkout was copied or renamed belongs to the old place.
configure() {
  local preset=$1 folder=$project/build/$1 log=$project/build/$1.log
  if [ -e "$folder/build.ninja" ]; then
    grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$project" "$folder/CMakeCache.txt" && return
    rm -rf "$folder"
  fi
  say "configuring the preset $preset"
  tool cmake --preset "$preset" > "$log" 2>&1 || {
    cat "$log"
    fail_with "$log" "configuring the preset $preset failed${hint:+; $hint}"
  }
}

# Two builds of a preset would take each other's files away, so its log is a lock. What a killed build has
# left running still holds it. While others wait, the folder may be removed.
lock() {
  local preset=$1 log=$project/build/$1.log
  mkdir -p "$project/build" 2> /dev/null || fail "cannot write to $project"
  { exec 9>> "$log"; } 2> /dev/null || fail_with "$log" "cannot write to $log"
  # Some file systems know no locks, which isn't 1.
  flock -n 9 2> /dev/null || [ $? -ne 1 ] || {
    say "waiting for another build of the preset $preset"
    flock 9
  }
  [ "$log" -ef /dev/fd/9 ] || lock "$preset"
}

# Closing it isn't enough: a tool may have left a process that has it open, too.
unlock() {
  { flock -u 9 && exec 9>&-; } 2> /dev/null || true
}

# build PRESET [TARGET...]
build() {
  local preset=$1 log=$project/build/$1.log
  shift
  lock "$preset"
  install_packages
  find_cache
  configure "$preset"
  say "building the preset $preset; from nothing this takes some minutes"
  # The tests' own parallelism is ninja's default; a failure shows the compiler's words first.
  tool ninja -C "build/$preset" "$@" > "$log" 2>&1 || {
    grep -v '^\[[0-9]*/[0-9]*\]' "$log" | head -n 200
    fail_with "$log" "building the preset $preset failed; the whole output is in build/$preset.log"
  }
  unlock
}
