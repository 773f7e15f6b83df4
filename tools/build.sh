# What ./run and ./test share: the packages, setting up a build folder, building. To be sourced.
set -euo pipefail
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd -P)
compiler=clang++-19

stop() {
  echo "$*" >&2
  exit 1
}

# One line for a step; what its command prints is shown only when it fails.
step() {
  local title=$1 output
  shift
  echo "$title"
  output=$("$@" </dev/null 2>&1) || stop "$output"
}

as_root() {
  if [ "$(id -u)" = 0 ]; then "$@"; else sudo "$@"; fi
}

install() {
  as_root env DEBIAN_FRONTEND=noninteractive \
    apt-get -o DPkg::Lock::Timeout=300 -y --no-install-recommends install "$@"
}

# A new machine has no package lists, and old lists name versions that are gone.
install_or_update() {
  install "$@" || { as_root apt-get update && install "$@"; }
}

install_packages() {
  local installed missing
  installed=$(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort -u)
  mapfile -t missing < <(sort -u "$root/packages" | comm -13 <(echo "$installed") -)
  [ ${#missing[@]} != 0 ] || return 0
  as_root true 2>/dev/null || stop "Please have an administrator install these packages: ${missing[*]}"
  step "Installing ${missing[*]}" install_or_update "${missing[@]}"
}

# A build folder belongs to one place and one compiler.
is_set_up() {
  local cache=$1/CMakeCache.txt
  [ -f "$1/build.ninja" ] && grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$cache" &&
    grep -qE "^CMAKE_CXX_COMPILER:[A-Z]+=(.*/)?${compiler//+/\\+}$" "$cache"
}

# The next two hold a lock on the checkout: two builds at once would write the same files.

# set_up FOLDER [OPTION...]: once; from then on the build notices by itself what changed.
set_up() {
  local folder=$1 foreign
  flock 9
  install_packages
  mkdir -p "$root/build"
  foreign=$(find "$root/build" ! -writable -print -quit)
  [ -z "$foreign" ] || stop "$foreign belongs to another user. Please remove what was built: sudo rm -r '$root/build'"
  if ! is_set_up "$folder"; then
    rm -rf "$folder"
    step "Setting up ${folder#"$root/"}" cmake -S "$root" -B "$folder" -G Ninja -DCMAKE_CXX_COMPILER=$compiler "${@:2}"
  fi
  ln -sf "${folder#"$root/"}/compile_commands.json" "$root/compile_commands.json" # where editors look for it
} 9<"$root"

# build FOLDER TARGET...: a terminal sees one line that counts the files.
build() {
  flock 9
  if [ -t 1 ]; then
    NINJA_STATUS="Building ${*:2}: %p (%f of %t) " ninja -C "$@"
  else
    step "Building ${*:2}" ninja --quiet -C "$@"
  fi
} 9<"$root"
