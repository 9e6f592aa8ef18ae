# What `cmake --install` brings. Never anything below share/corvane: in ~/.local that is the folder with the player's
# progress.
set(CMAKE_INSTALL_MESSAGE NEVER)  # hundreds of files

# The programs first: if one isn't built yet, the game that is installed stays as it was.
install(TARGETS corvane-server corvane DESTINATION bin)

# A file that this version no longer has would still be loaded.
install(CODE "file(REMOVE_RECURSE \"\$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX}/share/games/corvane\")")
if(NOT CORVANE_CHECKS)
  set(but_developers_files PATTERN content/devtools EXCLUDE)
endif()
install(DIRECTORY content DESTINATION share/games/corvane ${but_developers_files})
install(DIRECTORY server/files DESTINATION share/games/corvane/server)

install(SCRIPT cmake/tell_desktop.cmake)
