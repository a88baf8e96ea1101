# What ./play and ./test share: makes sure that everything needed is installed, and builds.
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd -P)

# Installs missing packages with apt-get, through sudo unless root calls it. Does nothing when none is missing.
install_packages() {
    local -x LC_ALL=C.UTF-8
    local missing administrator=()
    missing=$(comm -13 <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort -u) \
                       <(sort -u "$root/packages.txt"))
    [ -n "$missing" ] || return 0
    echo "Installing" $missing
    [ "$(id -u)" = 0 ] || administrator=(sudo)
    if ! { "${administrator[@]}" apt-get update -q &&
           "${administrator[@]}" env DEBIAN_FRONTEND=noninteractive \
               apt-get install -qy --no-install-recommends -o DPkg::Lock::Timeout=600 $missing; }; then
        echo
        echo "Some packages are needed that could not be installed. Have an administrator run:"
        echo "apt-get install" $missing
        return 1
    fi
}

# build FOLDER TARGETS [CMAKE-OPTION...]
build() {
    local -x LC_ALL=C.UTF-8  # only here: the game takes the player's language from it
    local folder=$1 targets=$2 lock quiet=
    shift 2
    [ -t 1 ] || quiet=--quiet
    mkdir -p "$folder"
    exec {lock}> "$folder/.lock"
    flock -n $lock || { echo "Waiting for another build in $folder"; flock $lock; }
    # Configures anew also when the source folder has moved, or when LuaJIT couldn't be downloaded the last time.
    if ! [ -f "$folder/build.ninja" ] || ! [ -d "$folder/luajit" ] ||
            ! grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$root" "$folder/CMakeCache.txt"; then
        cmake --fresh -S "$root" -B "$folder" -G Ninja "$@" > /dev/null
    fi
    ninja -C "$folder" $quiet $targets
    exec {lock}>&-
}
