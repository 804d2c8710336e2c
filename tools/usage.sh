# Sourced first by the scripts of the top folder, before they install or build anything. `--help` prints the comment at the
# script's top. Afterwards the working folder is the project's, and `here` is the folder in which the caller stands.
here=$PWD
cd "$(dirname "$0")"
self=$PWD/${0##*/}

usage() { sed -n '2,/^[^#]/s/^# \{0,1\}//p' "$self"; }

refuse() {  # MESSAGE: for arguments that the script cannot use
  printf '%s\n\n' "$1" >&2
  usage >&2
  exit 2
}

from_here() { (cd "$here" && realpath -m -- "$1"); }  # PATH: as the caller means it

case ${1:-} in
  -h | --help | help) usage && exit ;;
esac
