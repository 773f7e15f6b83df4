# Functions shared by ./run and ./test: they install packages, set up a build folder, and build. To be sourced.
set -euo pipefail
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd -P)
compiler=clang++-19

stop() {
  echo "$*" >&2
  exit 1
}

# step TITLE COMMAND...: prints the title and runs the command, whose output is only shown if it fails.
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

# Updates the package lists if the installation fails, as they can be missing or outdated.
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

# What a build folder was set up for. The build itself misses updates of packages, as their files have old dates.
surroundings() {
  echo "$root"
  dpkg-query -W | grep -E -- "^${compiler/++/}|-dev"
}

# Whether a build folder was set up for these surroundings, and has no files that a power failure emptied or that are
# dated in the future after a correction of the clock. Running tests write to the two folders that are left out. Ninja's
# own files and the temporary files of a killed compiler do no harm.
is_set_up() {
  surroundings | cmp -s - "$1/surroundings" &&
    [ -z "$(find "$1" \( -path '*/build/test/Testing' -o -path '*/build/test/tour' \) -prune -o \
      -type f ! -name '.ninja_*' ! -name '*.tmp' \( -empty -o -newer "$root/build/." \) -print -quit)" ]
}

# Locks the checkout, which is open as file 9, as simultaneous builds would write the same files.
lock() {
  flock -n 9 && return
  echo "Waiting for another ./run or ./test, which is building"
  flock 9
}

# set_up FOLDER [OPTION...]: creates the build folder anew if it isn't set up. The build itself notices changed sources.
set_up() {
  local folder=$1 foreign
  lock
  install_packages
  mkdir -p "$root/build"
  foreign=$(find "$root/build" ! -writable -print -quit)
  [ -z "$foreign" ] || stop "$foreign belongs to another user. Please remove what was built: sudo rm -r '$root/build'"
  # Sources dated in the future would be compiled each time, and such a CMakeLists.txt would stop the build.
  touch "$root/build"
  find "$root"/{CMakeLists.txt,bench,content,src,tests} -newer "$root/build/." -exec touch -c {} + 2>/dev/null || true
  if ! is_set_up "$folder"; then
    rm -rf "$folder/surroundings" "$folder" # in this order, in case it is interrupted
    step "Setting up ${folder#"$root/"}" cmake -S "$root" -B "$folder" -G Ninja -DCMAKE_CXX_COMPILER=$compiler "${@:2}"
    surroundings >"$folder/surroundings"
  fi
  ln -sf "${folder#"$root/"}/compile_commands.json" "$root/compile_commands.json" # where editors look for it
} 9<"$root"

# build FOLDER TARGET...: builds the targets. A terminal shows the progress in one line.
build() {
  lock
  if [ -t 1 ]; then
    NINJA_STATUS="Building ${*:2}: %p (%f of %t) " ninja -C "$@"
  else
    step "Building ${*:2}" ninja --quiet -C "$@"
  fi
} 9<"$root"
