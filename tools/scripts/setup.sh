# Shared by ./play, ./relay, ./test, ./bench and the workshops: finds out what this machine lacks, and installs it or says how.
# Macs have bash 3.2, where "${list[@]}" of an empty list is an error.

export DOTNET_NOLOGO=1 DOTNET_CLI_TELEMETRY_OPTOUT=1
root=$(cd "$(dirname "${BASH_SOURCE[0]}")/../.." && pwd)

has() { command -v "$1" >/dev/null; }
has_sdk() { has dotnet && dotnet --list-sdks | grep -E '^[1-9][0-9]\.' >/dev/null; }
has_library() { PATH="$PATH:/sbin:/usr/sbin" ldconfig -p | grep -F "$1" >/dev/null; }
has_chinese_font() { has fc-list && [ -n "$(fc-list :charset=8bf4)" ]; } # The letter 说, by which the game chooses its font.
has_screen() { [ "$(uname)" != Linux ] || [ -n "${DISPLAY:-}${WAYLAND_DISPLAY:-}" ]; }
as_root() { if [ "$(id -u)" = 0 ]; then "$@"; else sudo -n "$@"; fi; }

# Prints the Debian packages that are missing for each need: text, drawing, virtual-screen.
missing_packages() {
  for need in "$@"; do
    case $need in
      text)
        has_library libfontconfig.so.1 || echo libfontconfig1
        has_chinese_font || echo fontconfig fonts-wqy-microhei ;;
      drawing)
        has_library libGL.so.1 && has_library libGLX_ || echo libgl1 libglx-mesa0 libgl1-mesa-dri
        has_library libXext.so.6 || echo libxext6 ;;
      virtual-screen)
        has xvfb-run && has xauth || echo xvfb xauth
        has_library libGLX_mesa.so || echo libglx-mesa0 libgl1-mesa-dri ;;
    esac
  done
}

require() {
  has_sdk || { echo "Thornveil needs the .NET 10 SDK: https://dotnet.microsoft.com/download" >&2; exit 2; }
  [ "$(uname)" = Linux ] || return 0

  local packages
  packages=$(missing_packages "$@" | xargs -n 1 | sort -u | xargs)
  [ -n "$packages" ] || return 0

  if has apt-get && as_root true 2>/dev/null; then
    echo "Installing $packages" >&2
    as_root apt-get update -qq >&2 || true
    # shellcheck disable=SC2086
    as_root env DEBIAN_FRONTEND=noninteractive apt-get install -qq --no-install-recommends $packages >/dev/null &&
      return 0
  fi
  echo "Something is missing on this machine. On Debian or Ubuntu:" >&2
  echo "  sudo apt-get update && sudo apt-get install $packages" >&2
  exit 2
}

# Runs a command once no other holds the file. Macs have no flock, but they have perl.
holding() {
  if has flock; then flock -o "$@"
  else perl -MFcntl=:flock -e 'open F, ">", shift and flock F, LOCK_EX or die $!; exit(system(@ARGV) != 0)' "$@"; fi
}

# Builds a project or the solution, and speaks only when that fails.
build() {
  local said
  mkdir -p "$root/artifacts"

  # To play together, people start ./relay and ./play side by side, and two builds would spoil each other's files.
  said=$(holding "$root/artifacts/building" dotnet build "$root/$1" -c Release -v quiet 2>&1) || { echo "$said" >&2; exit 1; }
}

# Builds a program's project if anything has changed since last time. The build system itself needs seconds to find that out.
build_program() {
  local project=$1 program=$2 stamp=$2.built
  [ ! -e "$program" ] || [ ! -e "$stamp" ] || changed_since "$stamp" "$project" || return 0

  # The first build also fetches the packages, which can take minutes.
  [ -e "$program" ] || echo "Building for the first time" >&2
  mkdir -p "$(dirname "$program")"
  touch "$stamp.$$"
  build "$project"
  mv "$stamp.$$" "$stamp"
}

# Adding or removing a file makes its folder newer, too.
changed_since() { [ -n "$(find "$root/src" "$root/$2" "$root"/Directory.* -newer "$1" | head -n 1)" ]; }

# Goes before a command that needs a window.
on_virtual_screen=(xvfb-run -a -s "-screen 0 2560x1600x24 -nolisten tcp")
