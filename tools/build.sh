# Shared by ./run and ./test: installs missing packages, configures and builds a preset.
# Every failure ends with one clear line and a non-zero exit code.

project=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

fail() {
  echo "$(basename "$0"): $*" >&2
  exit 1
}

# fail_with LOG MESSAGE: a full disk is the reason for whatever else went wrong.
fail_with() {
  local free
  free=$(df --output=avail "$project/build" | tail -n 1)
  if [ "$free" -lt 1000 ] || grep -qs 'No space left on device' "$1"; then
    fail "the disk is full"
  fi
  fail "$2"
}

install_packages() {
  local list=$project/tools/packages.txt log=$project/build/packages.log missing as_root=()
  mapfile -t missing < <(grep -vxFf <(xargs dpkg-query -W -f '${db:Status-Status} ${Package}\n' \
    < "$list" 2> /dev/null | sed -n 's/^installed //p') "$list")
  [ ${#missing[@]} -eq 0 ] && return
  [ "$(id -u)" -eq 0 ] || as_root=(sudo)
  echo "installing: ${missing[*]}"
  { "${as_root[@]}" apt-get update -qq && "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
      apt-get install -y -qq --no-install-recommends "${missing[@]}"; } > "$log" 2>&1 ||
    fail_with "$log" "could not install ${missing[*]}: $(grep -m1 -E '^E:|sudo' "$log" ||
      tail -n 1 "$log")"
}

# build PRESET [TARGET...]
build() {
  local preset=$1 log=$project/build/$1.log
  shift
  cd "$project" || exit 1
  mkdir -p build 2> /dev/null || fail "cannot write to $project/build"
  install_packages
  if [ ! -e "build/$preset/build.ninja" ]; then
    cmake --preset "$preset" > "$log" 2>&1 || {
      cat "$log"
      fail_with "$log" "configuring the preset $preset failed"
    }
  fi
  # The tests' own parallelism is ninja's default; a failure shows the compiler's words first.
  ninja -C "build/$preset" "$@" > "$log" 2>&1 || {
    grep -v '^\[[0-9]*/[0-9]*\]' "$log" | head -n 200
    fail_with "$log" "building the preset $preset failed; the whole output is in build/$preset.log"
  }
}
