#!/bin/bash
# Prints the folder of luabind built for Lua 5.1, and builds it there when it is missing: the
# distribution's own package is bound to Lua 5.2, its source package builds for both.
set -euo pipefail

cache=${XDG_CACHE_HOME:-~/.cache}/lumbex
folder=$cache/luabind-$(sha1sum "$0" | cut -c 1-12)
mkdir -p "$cache"
exec 3>&1 1>&2 9>"$folder.lock"
flock 9

if [ ! -e "$folder/lib/libluabind.a" ]; then
    echo "== building luabind from its source package"
    work=$(mktemp -d)
    trap 'rm -rf "$work"' EXIT
    cd "$work"

    # Source packages are seldom among the machine's own apt sources, which stay as they are.
    . /etc/os-release
    mirror=$(apt-get indextargets --format '$(REPO_URI)' 'Created-By: Packages' 'Origin: Debian' \
        "Codename: $VERSION_CODENAME" 'Component: main' | head -n 1)
    mkdir -p lists/partial archives/partial
    echo "deb-src [signed-by=/usr/share/keyrings/debian-archive-keyring.gpg]" \
        "${mirror:-http://deb.debian.org/debian} $VERSION_CODENAME main" >sources.list
    apt=(apt-get -q -o "Dir::Etc::sourcelist=$work/sources.list" -o Dir::Etc::sourceparts=-
         -o "Dir::State::lists=$work/lists" -o "Dir::Cache=$work" -o APT::Sandbox::User=)
    "${apt[@]}" update
    "${apt[@]}" source luabind

    # The engine aligns what it keeps for luabind to 8 bytes, not to the 16 that this asks for.
    sed -i 's/aligned_storage<instance_buffer_size>/aligned_storage<instance_buffer_size, 8>/' \
        luabind-*/luabind/detail/object_rep.hpp

    libraries=$(pkg-config --variable=libdir lua5.1-c++)
    cmake -S luabind-*/ -B build -G Ninja -Wno-deprecated --log-level=WARNING -DCMAKE_BUILD_TYPE=Release \
        -DCMAKE_CXX_FLAGS="-fPIC -fno-gnu-unique -w" -DCMAKE_INSTALL_LIBDIR=lib \
        -DLUABIND_LUA_VERSION=51 -DLUA_INCLUDE_DIR=/usr/include/lua5.1 \
        -DLUA_LIBRARY="$libraries/liblua5.1-c++.so" -DBUILD_TESTING=OFF >/dev/null
    cmake --build build --target luabind >build.log || { cat build.log; exit 1; }
    rm -rf "$folder" "$folder.new"
    cmake --install build --prefix "$folder.new" >/dev/null
    mv "$folder.new" "$folder"
fi
echo "$folder" >&3
