# What `cmake --install` copies: the client, its data, and what the desktop's menu needs.

include(GNUInstallDirs)
set(data ${CMAKE_INSTALL_DATADIR}/brannick)
set(made ${CMAKE_BINARY_DIR}/content)

install(PROGRAMS $<TARGET_FILE:client> DESTINATION ${CMAKE_INSTALL_BINDIR} RENAME brannick)
# In a build, `packed` is a folder of links to these.
install(DIRECTORY content/packed/ ${made}/packed/ ${made}/sounds DESTINATION ${data}/packed)
install(DIRECTORY ${made}/static_data ${made}/graphics DESTINATION ${data}/content)
install(FILES ${made}/server_data DESTINATION ${data}/content)

install(FILES src/client/brannick.desktop DESTINATION ${CMAKE_INSTALL_DATADIR}/applications)
install(FILES ${made}/packed/pictures/icon.png RENAME brannick.png
        DESTINATION ${CMAKE_INSTALL_DATADIR}/icons/hicolor/256x256/apps)
