# What ./run and ./test share: the packages, setting up a build folder, building. To be sourced.
set -euo pipefail
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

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

install_packages() {
  local missing as_root=()
  missing=$(comm -13 <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort -u) \
    <(sort -u "$root/packages"))
  [ "$missing" ] || return 0
  if [ "$(id -u)" != 0 ]; then
    as_root=(sudo)
    sudo -v 2>/dev/null || stop "These packages are missing, and installing them needs root or sudo:" $missing
  fi
  local install=("${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get -o DPkg::Lock::Timeout=300
    install -y --no-install-recommends $missing)
  # A new machine has no package lists, an older one may have lists of versions that are gone.
  step "Installing $(wc -w <<<"$missing") packages" \
    eval '"${install[@]}" || { "${as_root[@]}" apt-get update && "${install[@]}"; }'
}

# set_up FOLDER [OPTION...]: once; from then on the build notices by itself what changed.
set_up() {
  local folder=$1
  install_packages
  if [ ! -f "$folder/build.ninja" ] || ! grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$folder/CMakeCache.txt"; then
    step "Setting up ${folder#"$root/"}" cmake --fresh -S "$root" -B "$folder" -G Ninja "${@:2}"
  fi
}

# build FOLDER TARGET...
build() {
  step "Building ${*:2}" ninja --quiet -C "$@"
}
