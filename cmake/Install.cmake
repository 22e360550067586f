# cmake --install build/release --prefix FOLDER. The program finds its data from where it lies itself.
install(TARGETS cafe DESTINATION bin)
install(DIRECTORY data DESTINATION share/cafe PATTERN README.md EXCLUDE)
install(FILES ${build_info} DESTINATION share/cafe/data/texts)
install(FILES packaging/cafe.desktop DESTINATION share/applications)
install(FILES packaging/cafe.svg DESTINATION share/icons/hicolor/scalable/apps)
