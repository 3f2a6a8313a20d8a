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

# fail_with LOG MESSAGE: fails with MESSAGE, unless the real reason is a full disk, or files in the build
# folder that belong to another user.
fail_with() {
  local free foreign
  free=$(df --output=avail "$project/build" | tail -n 1)
  if [ "$free" -lt 1000 ] || grep -qs 'No space left on device' "$1"; then
    fail "the disk is full"
  fi
  if [ ! -w "$1" ] || grep -qs 'Permission denied' "$1"; then
    foreign=$(find "$project/build" ! -type l ! -user "$EUID" ! -writable -print -quit 2> /dev/null)
    [ -z "$foreign" ] || fail "cannot write to $foreign, which belongs to $(stat -c %U "$foreign");" \
      "run as root: chown -R $(id -un) '$project/build'"
  fi
  fail "$2"
}

# Runs a tool in the project's folder. Its messages are in English, since this script searches them for known
# errors.
tool() {
  (cd "$project" && LC_ALL=C.UTF-8 "$@")
}

install_packages() {
  local list=$project/tools/packages.txt log=$project/build/packages.log missing as_root=() is_waiting=
  mapfile -t missing < <(grep -vxFf <(xargs dpkg-query -W -f '${db:Status-Status} ${Package}\n' \
    < "$list" 2> /dev/null | sed -n 's/^installed //p') "$list")
  [ ${#missing[@]} -eq 0 ] && return
  if ! command -v apt-get > /dev/null; then
    hint="apt-get was not found; install the equivalents of these Debian packages: ${missing[*]}"
    # Without dpkg-query, all packages seem to be missing, so the hint is only shown if CMake fails.
    command -v dpkg-query > /dev/null && say "$hint" && hint=
    return 0
  fi
  if [ "$(id -u)" -ne 0 ]; then
    { command -v sudo > /dev/null && sudo -p '[sudo] password for %p, to install packages: ' true; } ||
      fail "packages are missing; run as root: apt-get install ${missing[*]}"
    as_root=(sudo)
  fi
  say "installing ${missing[*]}"
  # Waits with flock, since builds of other presets may install packages at the same time.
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

# ccache's folder may be read-only, for example in a read-only home. Then each compilation would fail, so the
# cache is kept in the build folder.
find_cache() {
  local folder
  folder=$(ccache --get-config cache_dir 2> /dev/null)
  { mkdir -p "$folder" && [ -w "$folder" ]; } 2> /dev/null ||
    export CCACHE_DIR=$project/build/ccache
}

# Runs CMake if that hasn't been done yet. If the build folder contains another path, because the checkout was
# copied or renamed, it is removed first.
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

# Lets only one build of a preset run at a time, since two would remove each other's files. The preset's log
# is also the lock file. It stays locked while processes of a killed build are still running. If the build
# folder is removed while a build waits, that build locks the new log.
lock() {
  local preset=$1 log=$project/build/$1.log
  mkdir -p "$project/build" 2> /dev/null || fail "cannot write to $project"
  { exec 9>> "$log"; } 2> /dev/null || fail_with "$log" "cannot write to $log"
  # flock returns 1 if another process holds the lock. Other errors are ignored, since some file systems have
  # no locks.
  flock -n 9 2> /dev/null || [ $? -ne 1 ] || {
    say "waiting for another build of the preset $preset"
    flock 9
  }
  [ "$log" -ef /dev/fd/9 ] || lock "$preset"
}

# Closing the log isn't enough to unlock it, since a tool may have left a process that has it open, too.
unlock() {
  { flock -u 9 && exec 9>&-; } 2> /dev/null || true
}

# build PRESET [TARGET...]
build() {
  local preset=$1 log=$project/build/$1.log duration=
  shift
  lock "$preset"
  install_packages
  find_cache
  configure "$preset"
  [ -n "$(find "$project/build/$preset" -maxdepth 2 -name "${1:-client}" -type f)" ] ||
    duration="; the first build takes a few minutes"
  say "building the preset $preset$duration"
  # If the build fails, the compiler's messages are printed without ninja's progress.
  tool ninja -C "build/$preset" "$@" > "$log" 2>&1 || {
    grep -v '^\[[0-9]*/[0-9]*\]' "$log" | head -n 200
    fail_with "$log" "building the preset $preset failed; the full output is in build/$preset.log"
  }
  unlock
}
