# Shared by ./run and ./test: installs missing packages, configures and builds a preset.
# Every failure ends with one clear line and a non-zero exit code.

project=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

fail() {
  echo "$(basename "$0"): $*" >&2
  exit 1
}

install_packages() {
  local wanted missing=() name log
  mapfile -t wanted < "$project/tools/packages.txt"
  for name in "${wanted[@]}"; do
    [ -e "/var/lib/dpkg/info/$name.list" ] || [ -e "/var/lib/dpkg/info/$name:$(dpkg --print-architecture).list" ] ||
      missing+=("$name")
  done
  [ ${#missing[@]} -eq 0 ] && return
  local as_root=()
  [ "$(id -u)" -eq 0 ] || as_root=(sudo)
  echo "installing: ${missing[*]}"
  log=$(mktemp)
  { "${as_root[@]}" apt-get update -qq && "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
      apt-get install -y -qq --no-install-recommends "${missing[@]}"; } > "$log" 2>&1 ||
    fail "could not install ${missing[*]}: $(grep -m1 -E '^E:|sudo' "$log" || tail -n 1 "$log")"
  rm -f "$log"
}

# build PRESET [TARGET...]
build() {
  local preset=$1 log status
  shift
  install_packages
  log=$project/build/$preset.log
  mkdir -p "$project/build" 2> /dev/null || fail "cannot write to $project/build"
  cd "$project" || exit 1
  if [ ! -e "build/$preset/build.ninja" ]; then
    cmake --preset "$preset" > "$log" 2>&1 || {
      cat "$log"
      fail "configuring the preset $preset failed"
    }
  fi
  # The tests' own parallelism is ninja's default; a failure shows the compiler's words first.
  ninja -C "build/$preset" "$@" > "$log" 2>&1
  status=$?
  if [ $status -ne 0 ]; then
    grep -v '^\[[0-9]*/[0-9]*\]' "$log" | head -n 200
    grep -q 'No space left on device' "$log" && fail "the disk is full"
    fail "building the preset $preset failed; the whole output is in build/$preset.log"
  fi
}
