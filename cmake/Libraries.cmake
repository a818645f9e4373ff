find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(fmt REQUIRED)
find_package(ICU REQUIRED COMPONENTS uc i18n data)
find_package(TBB REQUIRED)
find_package(OpenSSL REQUIRED COMPONENTS Crypto)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
pkg_check_modules(SDL2 REQUIRED IMPORTED_TARGET sdl2)
pkg_check_modules(GLES REQUIRED glesv2) # only the headers: the program loads the library when it starts
pkg_check_modules(FREETYPE REQUIRED IMPORTED_TARGET freetype2)
pkg_check_modules(HARFBUZZ REQUIRED IMPORTED_TARGET harfbuzz)
pkg_check_modules(SNDFILE REQUIRED IMPORTED_TARGET sndfile)
pkg_check_modules(PNG REQUIRED IMPORTED_TARGET libpng)
pkg_check_modules(JPEG REQUIRED IMPORTED_TARGET libjpeg)
pkg_check_modules(WEBP REQUIRED IMPORTED_TARGET libwebp)
pkg_check_modules(CURL REQUIRED IMPORTED_TARGET libcurl)
pkg_check_modules(ENET REQUIRED IMPORTED_TARGET libenet)
pkg_check_modules(HTTPLIB REQUIRED IMPORTED_TARGET cpp-httplib) # an HTTP server, linked only by targets that need it

add_library(engine_libraries INTERFACE)
target_compile_definitions(engine_libraries INTERFACE GLM_FORCE_LEFT_HANDED GLM_FORCE_SILENT_WARNINGS GLM_FORCE_XYZW_ONLY)
target_include_directories(engine_libraries SYSTEM INTERFACE ${GLES_INCLUDE_DIRS})
target_link_libraries(engine_libraries INTERFACE
    Threads::Threads fmt::fmt ICU::i18n ICU::uc ICU::data TBB::tbb OpenSSL::Crypto
    PkgConfig::SDL2 PkgConfig::FREETYPE PkgConfig::HARFBUZZ PkgConfig::SNDFILE
    PkgConfig::PNG PkgConfig::JPEG PkgConfig::WEBP PkgConfig::CURL PkgConfig::ENET)
