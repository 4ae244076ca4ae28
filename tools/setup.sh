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

# All that is installed for this kind of machine, with the names that it also serves for.
Installed() {
  dpkg-query -W -f '${db:Status-Status} ${Architecture} ${Package} ${Provides}\n' |
    sed -n "s/([^)]*)\|,//g; s/^installed \(all\|$(dpkg --print-architecture)\) //p"
}

# NewestClang NAME...: the newest version, from 19 on, of which all packages are among these.
NewestClang() {
  local -A known=()
  local name version
  for name; do known[$name]=1; done
  for version in $(printf '%s\n' "$@" | sed -n 's/^clang-\([0-9]*\)$/\1/p' | sort -run); do
    [ "$version" -ge 19 ] || break
    for name in $(sed -n "s/ *#.*//; s/-N/-$version/p" packages.txt); do [ -n "${known[$name]:-}" ] || continue 2; done
    echo "$version"
    break
  done
}

# Missing VERSION NAME...: the packages that aren't among these, with clang in that version, or 19 if it is empty.
Missing() {
  local -A known=()
  local name names
  for name in "${@:2}"; do known[$name]=1; done
  sed "s/ *#.*//; s/-N/-${1:-19}/; s/ *| */ /g; /^$/d" packages.txt | while read -r names; do
    for name in $names; do [ -z "${known[$name]:-}" ] || continue 2; done
    echo "${names%% *}"
  done
}

# Removes nothing, whatever it takes. It also chooses the compiler: the newest that is there, else the newest on offer.
InstallPackages() {
  command -v dpkg-query >/dev/null || Fail "Quillon's set-up needs Debian 12 or newer."
  local installed missing root=() updated=yes
  installed=$(Installed)
  clang=$(NewestClang $installed)
  missing=$(Missing "$clang" $installed)
  if [ -n "$missing" ]; then
    if [ "$(id -u)" != 0 ]; then
      [ -n "$clang" ] || missing=$(Missing "$(NewestClang $(apt-cache pkgnames))" $installed)
      command -v sudo >/dev/null ||
        Fail "Some packages are missing; as root, run: apt-get update && apt-get install" $missing
      root=(sudo)
    fi
    Say "Installing missing packages ($(wc -w <<<"$missing") and what they need). This may take a few minutes, once."
    "${root[@]}" true || Fail "Some packages are missing, and only root may install them."
    # What it says is read below, so it speaks English.
    root+=(env LC_ALL=C DEBIAN_FRONTEND=noninteractive apt-get -y -o DPkg::Lock::Timeout=300)
    "${root[@]}" update -o APT::Update::Error-Mode=any >"$log" 2>&1 || updated=no
    [ -n "$clang" ] || clang=$(NewestClang $(apt-cache pkgnames))
    missing=$(Missing "$clang" $installed)
    "${root[@]}" install --no-install-recommends --no-remove $missing 2>&1 | tee -a "$log" | ShowPackages ||
      FailToInstall $missing
  fi
  export CXX=clang++-$clang
}

# FailToInstall PACKAGE...: tells why, by what the log has from apt-get.
FailToInstall() {
  local unknown way
  unknown=$(sed -n "s/^E: Unable to locate package //p; s/^E: Package '\(.*\)' has no installation candidate/\1/p" "$log")
  way=$(sed -n '/^The following packages will be REMOVED:/,/^[^ ]/s/^  *//p' "$log")
  [ -z "$way" ] || Fail "Nothing was installed, since these packages are in the way:" $way"." \
    "If you can do without them, run as root: apt-get install" "$@"
  [ $updated = yes ] || Fail "Packages are missing and Debian's server can't be reached (details: $log)."
  [ -z "$unknown" ] || Fail "The game needs packages that this system doesn't offer:" $unknown
  Fail "The packages could not be installed (details: $log)."
}

# Build release|debug [TARGET]
Build() {
  local folder=build/$1 quiet=() other
  other=$(OtherBuilder "$1")
  [ -z "$other" ] || Fail "Nothing can be built here, since $other has built it before.$(WayToBuild)"
  # A checkout that was moved or copied starts anew, and so does one with another compiler, or with older flags or
  # system headers. (CMake looks at those too, but not where they once had a date ahead.)
  if [ ! -e "$folder/build.ninja" ] || [ CMakePresets.json -nt "$folder/CMakeCache.txt" ] ||
    ! cut -d' ' -f1 "$folder/system-headers" | xargs stat -c '%n %Y' 2>/dev/null | cmp -s - "$folder/system-headers" ||
    ! grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "$folder/CMakeCache.txt" ||
    ! grep -q "^CMAKE_CXX_COMPILER:.*/$CXX\$" "$folder/CMakeCache.txt"; then
    cmake --preset "$1" --fresh >"$log" 2>&1 || Fail "The $1 build could not be prepared (details: $log)."
  fi
  [ -t 1 ] || quiet=(-- --quiet)
  cmake --build "$folder" ${2:+--target "$2"} "${quiet[@]}" 2> >(grep -v '^-- GLOB' >&2) || Fail "The $1 build failed: the first message above says where."
}
