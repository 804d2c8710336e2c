# Sourced by ./play, ./test and others: installs missing Debian packages, and defines how to build. llvm-19 is for the
# sanitizers: their reports need it to name lines of code.
packages="clang-19 clang-format-19 libclang-rt-19-dev llvm-19 mold ccache cmake ninja-build pkg-config libsdl2-dev
  libgles-dev libegl-dev libgl1-mesa-dri libstb-dev libjpeg-dev libpng-dev libfreetype-dev libharfbuzz-dev libfribidi-dev
  nlohmann-json3-dev libfmt-dev libcurl4-openssl-dev libssl-dev zlib1g-dev libbrotli-dev libgtest-dev libgmock-dev
  libgrpc++-dev libprotobuf-dev protobuf-compiler openssl"

install_missing() {
  local installed missing
  installed=" $(dpkg-query -W -f '${db:Status-Status}:${Package} ' $packages 2> /dev/null) "
  missing=$(for package in $packages; do [[ $installed = *" installed:$package "* ]] || echo "$package"; done)
  [ -n "$missing" ] || return 0
  echo "installing:" $missing
  local sudo=sudo
  [ "$(id -u)" != 0 ] || sudo=
  $sudo apt-get -o DPkg::Lock::Timeout=300 update -qq
  DEBIAN_FRONTEND=noninteractive $sudo apt-get -o DPkg::Lock::Timeout=300 install -y -qq --no-install-recommends \
    $missing > /dev/null
}

# Without apt-get, packages have other names: only checks that their programs exist.
tell_missing() {
  local program missing=
  for program in clang++-19 mold ccache cmake ninja pkg-config protoc; do
    command -v "$program" > /dev/null || missing+=" $program"
  done
  [ -n "$missing" ] || return 0
  echo "This project installs its packages with apt-get, on Debian 12 or 13. This system has no apt-get."
  echo "Missing programs:$missing"
  echo "Install the programs and libraries of these Debian packages, then start again:" $packages
  return 1
} >&2

if command -v apt-get > /dev/null; then install_missing; else tell_missing; fi || return

# If speed does not matter, uses an existing build of ./test, to avoid a second build.
preset=release
[ ! -f build/dev/build.ninja ] || preset=dev

# For the driven runs with nginx in front of the server. Only unpacks the package: installing it would start a web
# server on this machine.
get_nginx() {
  PATH=$PATH:/usr/sbin command -v nginx > /dev/null && return
  [ ! -x build/nginx/usr/sbin/nginx ] || return 0
  mkdir -p build/nginx
  (cd build/nginx && apt-get -qq -o APT::Sandbox::User=root download nginx && dpkg-deb -x nginx_*.deb . && rm nginx_*.deb)
}

# Lets neighbouring work trees share the compiler cache.
export CCACHE_BASEDIR=$(dirname "$PWD") CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime

# build PRESET [TARGET...]: shows the progress, and the errors.
build() {
  local preset=$1 log=build/$1/log.txt
  shift
  [ -d "build/$preset" ] || echo "building ($preset): the first time takes some minutes; for the progress see $log"
  mkdir -p "build/$preset"
  run_build "$@" && return
  # CMakeLists.txt notices when an upgrade has changed the system's headers, but not when it has changed comments only.
  if grep -q 'has been modified since the precompiled header' "$log"; then
    rm -f "build/$preset/CMakeFiles/pch.dir/cmake_pch.hxx.pch"
    run_build "$@" && return
  fi
  grep -E 'rror:|CMake Error|\.proto:[0-9]|requested here|FAILED|undefined' "$log" | head -40
  echo "The whole log of the build is in $log."
  return 1
}

run_build() {  # [TARGET...]: of `preset`, into `log`
  { cmake --preset "$preset" && cmake --build "build/$preset" ${JOBS:+-j "$JOBS"} ${1:+--target "$@"}; } 2>&1 |
    tee "$log" | show_progress
  return "${PIPESTATUS[0]}"
}

# Turns Ninja's "[12/345] ..." into a single line, if the output is a terminal.
show_progress() {
  [ -t 1 ] || exec cat > /dev/null
  awk -F'[][/]' '/^\[[0-9]+\/[0-9]+\]/ { printf "\rbuilding: %d %%", 100 * $2 / $3; fflush(); any = 1 }
    END { if (any) printf "\r              \r" }'
}
