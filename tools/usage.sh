# Sourced by scripts before they install or build anything. `--help` prints the comment at the script's top. Sets the
# working folder to the script's, and `here` to the caller's folder.
here=$PWD
cd "$(dirname "$0")"
self=$PWD/${0##*/}

usage() { sed -n '2,/^[^#]/s/^# \{0,1\}//p' "$self"; }

refuse() {  # MESSAGE: reports invalid arguments
  printf '%s\n\n' "$1" >&2
  usage >&2
  exit 2
}

from_here() { (cd "$here" && realpath -m -- "$1"); }  # PATH: resolves it relative to the caller's folder

case ${1:-} in
  -h | --help | help) usage && exit ;;
esac
