# Shared by ./demo, ./test and ./benchmark: installs what is missing and builds. Sourced, not run.

packages=(g++ cmake ninja-build pkg-config ccache libboost-dev libjsoncpp-dev libminizip-dev
          zlib1g-dev libxml2-dev libsqlite3-dev libssl-dev libsnmp-dev snmpd liblua5.1-0-dev dpkg-dev
          qt6-base-dev fonts-dejavu-extra fonts-ipafont-gothic libchm-dev)

say() { printf '== %s\n' "$*"; }

install_packages() {
    local missing=()
    for package in "$@"; do
        dpkg-query -W -f '${Status}' "$package" 2>/dev/null | grep -q 'ok installed' ||
            missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return
    say "installing ${missing[*]}"
    local sudo=()
    [ "$(id -u)" -eq 0 ] || sudo=(sudo)
    "${sudo[@]}" apt-get update -q
    DEBIAN_FRONTEND=noninteractive "${sudo[@]}" apt-get install -q -y --no-install-recommends \
        "${missing[@]}"
}

# build FOLDER CMAKE-OPTION...
build() {
    local folder=$1
    shift
    tools/luabind.sh >/dev/null
    say "building into $folder/"
    cmake -S . -B "$folder" -G Ninja "$@" >"$folder.log" 2>&1 || {
        cat "$folder.log"
        return 1
    }
    rm -f "$folder.log"
    cmake --build "$folder"
}
