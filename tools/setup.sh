# What ./play and ./check share: installs what is missing and builds. Each step says what it does, and takes no time
# when there is nothing to do. What the tools below have to say goes to a log, which is named when something fails.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

Say() { printf '%s\n' "$*"; }
Fail() { printf '%s\n' "$*" >&2; exit 1; }

sign=$(tr -cd '][\\"#$*;<>?|' <<<"$PWD" | head -c 1)
[ -z "$sign" ] || Fail "The build tools can't work in a path with a $sign in it. Please give this folder another name or place: $PWD"

# Whoever can't write here may still play what another user has built.
log=$PWD/build/setup.log
if ! { mkdir -p build && touch "$log"; } 2>/dev/null; then
  log=${XDG_CACHE_HOME:-$HOME/.cache}/quillon-setup.log
  mkdir -p "${log%/*}"
fi

# OtherBuilder release|debug: who else has files there, as root does after sudo ./play. They can't be built anew then.
OtherBuilder() {
  [ -d build ] || stat -c %U .
  find build -path 'build/*' ! -path "build/$1*" -prune -o ! -type l ! -writable -printf '%u\n' -quit 2>/dev/null || true
}
# How to go on, for whoever owns the sources. It follows a sentence.
WayToBuild() { [ ! -O . ] || printf ' To build it yourself, first run: sudo chown -R %q %q' "$(id -un)" "$PWD/build"; }

# Shows the packages that come in on one line of the terminal.
ShowPackages() {
  if [ -t 1 ]; then
    sed -un 's/^Get:[^ ]* [^ ]* [^ ]* [^ ]* \([^ ]*\).*/downloaded \1/p; s/^Setting up \([^ ]*\).*/installed \1/p' |
      while read -r step; do printf '\r\e[K  %.70s' "$step"; done
    printf '\r\e[K'
  else
    cat >/dev/null
  fi
}

InstallPackages() {
  command -v dpkg-query >/dev/null || Fail "Quillon's set-up needs Debian 12 or newer."
  local wanted installed missing root=() updated=yes
  wanted=$(sed 's/#.*//' packages.txt | xargs -n1 | sort)
  installed=$({ dpkg-query -W -f '${db:Status-Status} ${Package}\n' $wanted 2>/dev/null || true; } |
    sed -n 's/^installed //p' | sort)
  missing=$(comm -23 <(echo "$wanted") <(echo "$installed"))
  [ -n "$missing" ] || return 0

  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || Fail "Some packages are missing; as root, run: apt-get install" $missing
    root=(sudo)
  fi
  Say "Installing missing packages ($(wc -w <<<"$missing") and what they need). This may take a few minutes, once."
  "${root[@]}" true || Fail "Some packages are missing, and only root may install them."
  root+=(env DEBIAN_FRONTEND=noninteractive apt-get -y -o DPkg::Lock::Timeout=300)
  "${root[@]}" update -o APT::Update::Error-Mode=any >"$log" 2>&1 || updated=no
  "${root[@]}" install --no-install-recommends $missing 2>&1 | tee -a "$log" | ShowPackages && return

  apt-cache show clang-22 >/dev/null 2>&1 || [ $updated = no ] || Fail "This Debian is too old: Quillon needs Debian 12 or newer."
  [ $updated = yes ] || Fail "Packages are missing and Debian's server can't be reached (details: $log)."
  Fail "The packages could not be installed (details: $log)."
}

# Build release|debug [TARGET]
Build() {
  local folder=build/$1 quiet=() other
  other=$(OtherBuilder "$1")
  [ -z "$other" ] || Fail "Nothing can be built here, since $other has built it before.$(WayToBuild)"
  # A checkout that was moved or copied starts anew.
  if [ ! -e "$folder/build.ninja" ] || ! grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "$folder/CMakeCache.txt"; then
    cmake --preset "$1" --fresh >"$log" 2>&1 || Fail "The $1 build could not be prepared (details: $log)."
  fi
  [ -t 1 ] || quiet=(-- --quiet)
  cmake --build "$folder" ${2:+--target "$2"} "${quiet[@]}" 2> >(grep -v '^-- GLOB' >&2) || Fail "The $1 build failed: the first message above says where."
}
