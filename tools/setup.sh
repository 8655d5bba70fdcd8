# Shared by run, test and drive: system packages, the build, the content.
set -euo pipefail
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)
export DOTNET_NOLOGO=1 DOTNET_CLI_TELEMETRY_OPTOUT=1

command -v dotnet >/dev/null || { echo "Veltis needs the .NET 10 SDK: https://dot.net" >&2; exit 1; }

# Installs what is missing if that needs no password, else prints the line to type. Arguments name further packages.
install_packages() {
    command -v dpkg-query >/dev/null || return 0
    local package missing=() as_root=()
    for package in libgl1 libegl1 libgl1-mesa-dri libfontconfig1 fonts-noto-core fonts-noto-cjk espeak-ng ffmpeg "$@"; do
        [[ $(dpkg-query -W -f='${Status}\n' "$package" 2>/dev/null) == *"ok installed"* ]] || missing+=("$package")
    done
    [ ${#missing[@]} -gt 0 ] || return 0
    [ "$(id -u)" = 0 ] || as_root=(sudo -n)
    if "${as_root[@]}" true 2>/dev/null; then
        echo "Installing ${missing[*]} ..." >&2
        "${as_root[@]}" apt-get update -qq >&2 || true
        "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null && return 0
    fi
    echo "Some system packages are missing. To install them, type:" >&2
    echo "    sudo apt-get update && sudo apt-get install ${missing[*]}" >&2
}

built() { echo "$root/build/bin/$1/release/$1.dll"; }

# Even with nothing to do a build takes seconds, so it is left out while no code is newer than the last one.
compile() {
    local stamp="$root/build/compiled/${1##*/}" output
    local code=("$root"/{src,tests,content/shaders,content/body/looks.tsv} "$root"/Directory.*)
    [ -f "$stamp" ] && [ -f "$(built "${1##*/}")" ] && [ -z "$(find "${code[@]}" -newer "$stamp" -print -quit)" ] && return 0
    echo "Compiling ${1##*/} ..." >&2
    mkdir -p "${stamp%/*}" && touch "$stamp.begun"
    output=$(dotnet build "$root/$1" -p:SkipContent=true -v:q -tl:off -clp:NoSummary 2>&1) || { echo "$output" >&2; exit 1; }
    # Such as a known hole in a package, which stops no build.
    grep ' warning ' <<< "$output" | sort -u >&2 || true
    mv "$stamp.begun" "$stamp"
}

# prepare PROJECT_FOLDER [STEP]: everything up to the point where the project can be started; of the content only STEP, if one
# is named. VELTIS_NO_BUILD=1 skips it all.
prepare() {
    [ -z "${VELTIS_NO_BUILD:-}" ] || return 0
    install_packages
    local steps=("${@:2}") making=
    if [ ! -d "$root/build/resources" ]; then
        echo "Building Veltis for the first time; this takes some minutes." >&2
        compile src/Authoring
        # Most of that time goes into the models, and all else can be compiled meanwhile.
        dotnet "$(built Authoring)" "$root" "${steps[@]:---without-pictures}" >&2 &
        making=$!
        trap "kill $making 2>/dev/null" EXIT
    fi
    compile "$1"
    if [ -n "$making" ]; then
        wait "$making"
        trap - EXIT
    fi
    dotnet "$(built Authoring)" "$root" "${@:2}" >&2
}
