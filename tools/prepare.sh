# Sourced by ./play and ./test: installs the Debian packages that are missing, and sets how we build.
# llvm-19 is for the sanitizers: it finds the lines of the code that their reports name.
packages="clang-19 clang-format-19 libclang-rt-19-dev llvm-19 mold ccache cmake ninja-build pkg-config libsdl2-dev
  libgles-dev libegl-dev libgl1-mesa-dri libstb-dev libjpeg62-turbo-dev libfreetype-dev libharfbuzz-dev libfribidi-dev
  nlohmann-json3-dev libfmt-dev libcurl4-openssl-dev libssl-dev zlib1g-dev libbrotli-dev libgtest-dev libgmock-dev
  libgrpc++-dev libprotobuf-dev protobuf-compiler openssl"

missing=$(for package in $packages; do
  dpkg-query -W -f '${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || echo "$package"
done)
if [ -n "$missing" ]; then
  echo "installing:" $missing
  [ "$(id -u)" = 0 ] && sudo="" || sudo=sudo
  $sudo apt-get update -qq
  DEBIAN_FRONTEND=noninteractive $sudo apt-get install -y -qq --no-install-recommends $missing > /dev/null
fi

# For the driven runs that have nginx before the server. It is only unpacked: an installed one would begin to serve the
# whole machine.
get_nginx() {
  PATH=$PATH:/usr/sbin command -v nginx > /dev/null && return
  [ ! -x build/nginx/usr/sbin/nginx ] || return 0
  mkdir -p build/nginx
  (cd build/nginx && apt-get -qq -o APT::Sandbox::User=root download nginx && dpkg-deb -x nginx_*.deb . && rm nginx_*.deb)
}

# Work trees beside each other share what the compiler cache knows.
export CCACHE_BASEDIR=$(dirname "$PWD") CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
export CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime

# build PRESET [TARGET...]: says how far it is, and what went wrong.
build() {
  preset=$1
  shift
  log=build/$preset/log.txt
  [ -d "build/$preset" ] || echo "building ($preset): the first time takes some minutes"
  mkdir -p "build/$preset"
  { cmake --preset "$preset" && cmake --build "build/$preset" ${JOBS:+-j "$JOBS"} ${1:+--target "$@"}; } 2>&1 |
    tee "$log" | show_progress
  [ "${PIPESTATUS[0]}" = 0 ] ||
    { grep -E 'rror:|CMake Error|\.proto:[0-9]|requested here|FAILED|undefined' "$log" | head -40; echo "the whole log: $log"; return 1; }
}

# Turns Ninja's "[12/345] ..." into one line, for people only.
show_progress() {
  [ -t 1 ] || exec cat > /dev/null
  awk -F'[][/]' '/^\[[0-9]+\/[0-9]+\]/ { printf "\rbuilding: %d %%", 100 * $2 / $3; fflush(); any = 1 }
    END { if (any) printf "\r              \r" }'
}
