# `cmake --install` copies the client, its data, and the files for the desktop's menu.

include(GNUInstallDirs)
set(data ${CMAKE_INSTALL_DATADIR}/brannick)
set(made ${CMAKE_BINARY_DIR}/content)

# Makes the game's folders readable for all users. CMake itself would apply the umask of the user who
# installs, so with a strict umask nobody else could play. It also wouldn't change folders that an older
# installation has left.
set(folders ${CMAKE_INSTALL_BINDIR} ${data}/content ${data}/fonts ${CMAKE_INSTALL_DATADIR}/applications
            ${CMAKE_INSTALL_DATADIR}/icons/hicolor/256x256/apps)
list(TRANSFORM folders PREPEND "\${root}/")
install(CODE "set(root \$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX})
  execute_process(COMMAND sh -c [[umask 022 && mkdir -p \"$@\" && cd \"$0\" && chmod go+rx . content fonts]]
                  \${root}/${data} ${folders})")

install(PROGRAMS $<TARGET_FILE:client> DESTINATION ${CMAKE_INSTALL_BINDIR} RENAME brannick)
# Strips the program. CMake itself wouldn't, since the program is installed as a file and not as a target.
# --strip-debug keeps the names of functions, which error reports contain.
install(CODE "if(CMAKE_INSTALL_DO_STRIP)
  execute_process(COMMAND ${CMAKE_STRIP} --strip-debug \${root}/${CMAKE_INSTALL_BINDIR}/brannick
                  COMMAND_ERROR_IS_FATAL ANY)
endif()")
# Copies the files themselves. The folder `packed` of a build contains only links to them.
install(DIRECTORY content/packed/ ${made}/packed/ ${made}/sounds DESTINATION ${data}/packed)
install(DIRECTORY ${made}/static_data ${made}/graphics DESTINATION ${data}/content)
install(FILES ${made}/server_data DESTINATION ${data}/content)

# The typefaces of the game, for systems on which their packages aren't installed.
install(FILES ${STANDARD_TYPEFACE} ${TITLE_TYPEFACE} ${SECOND_TITLE_TYPEFACE} ${FALLBACK_TYPEFACE}
        DESTINATION ${data}/fonts)
# Sounds and music contain instruments of the last package.
foreach(package fonts-dosis fonts-open-sans fonts-vlgothic musescore-general-soundfont-small)
  install(FILES /usr/share/doc/${package}/copyright DESTINATION ${data}/fonts
          RENAME ${package}-licence.txt)
endforeach()
install(FILES /usr/share/common-licenses/Apache-2.0 DESTINATION ${data}/fonts
        RENAME apache-2.0-licence.txt)

install(FILES src/client/brannick.desktop DESTINATION ${CMAKE_INSTALL_DATADIR}/applications)
install(FILES ${made}/packed/pictures/icon.png RENAME brannick.png
        DESTINATION ${CMAKE_INSTALL_DATADIR}/icons/hicolor/256x256/apps)
