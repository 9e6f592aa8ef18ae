# Run by `cmake --install`, which alone knows the prefix: the icon, and the menu's entry, which also opens links.
set(share "$ENV{DESTDIR}${CMAKE_INSTALL_PREFIX}/share")
set(content "${CMAKE_CURRENT_LIST_DIR}/../content")

# The window's drawing, with the colours in place of the names that only the game knows.
file(READ "${content}/resources/WindowIcon.svg" icon)
file(READ "${content}/ui/palette.json" palette)
string(REGEX MATCHALL "\"[A-Za-z]+\": \"#[0-9a-f]+\"" colors "${palette}")
foreach(color ${colors})
  string(REGEX MATCH "(.+): (.+)" color "${color}")
  string(REPLACE "=${CMAKE_MATCH_1}" "=${CMAKE_MATCH_2}" icon "${icon}")
endforeach()
if(icon MATCHES "(fill|stroke)=\"([A-Z][^\"]*)")
  message(FATAL_ERROR "the icon has a colour that no desktop knows: ${CMAKE_MATCH_2}")
endif()
string(REGEX REPLACE "<svg width=\"([0-9]+)\" height=\"([0-9]+)\""
  "<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 \\1 \\2\"" icon "${icon}")
file(WRITE "${share}/icons/hicolor/scalable/apps/corvane.svg" "${icon}")
file(TOUCH "${share}/icons/hicolor")  # a list of the icons that is older than their folder counts no more

get_filename_component(program "${CMAKE_INSTALL_PREFIX}/bin/corvane" ABSOLUTE)
if(program MATCHES "[ '&;()]")  # only then: where no desktop runs, xdg-open understands no quotes
  set(program "\"${program}\"")
endif()
# On Wayland a window finds its icon by this file's name.
file(WRITE "${share}/applications/corvane.desktop" "[Desktop Entry]
Type=Application
Name=Corvane
Comment=Card battles in real time
Comment[de]=Kartenschlachten in Echtzeit
Comment[ja]=リアルタイムのカードバトル
Comment[ru]=Карточные битвы в реальном времени
Exec=${program} %u
Icon=corvane
Categories=Game;CardGame;
MimeType=x-scheme-handler/corvane;
")

# Without this, half of the desktops don't find who opens links.
find_program(UPDATE_DESKTOP_DATABASE update-desktop-database)
if(UPDATE_DESKTOP_DATABASE AND "$ENV{DESTDIR}" STREQUAL "")
  execute_process(COMMAND ${UPDATE_DESKTOP_DATABASE} "${share}/applications")
endif()
message(STATUS "Installed: ${program}")
