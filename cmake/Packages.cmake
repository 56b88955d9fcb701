# The libraries that Lark stands on, all from Debian packages (tools/packages.txt).

find_package(PkgConfig REQUIRED)
pkg_check_modules(CAIRO REQUIRED QUIET IMPORTED_TARGET cairo-ft fontconfig)
pkg_check_modules(CODECS REQUIRED QUIET IMPORTED_TARGET libavcodec libavformat libavutil libswresample libswscale)
pkg_check_modules(CRYPTO REQUIRED QUIET IMPORTED_TARGET libcrypto)
pkg_check_modules(CURL REQUIRED QUIET IMPORTED_TARGET libcurl)
pkg_check_modules(GIO REQUIRED QUIET IMPORTED_TARGET gio-2.0)
pkg_check_modules(HTTPLIB REQUIRED QUIET IMPORTED_TARGET cpp-httplib)
pkg_check_modules(ICU REQUIRED QUIET IMPORTED_TARGET icu-uc icu-i18n)
pkg_check_modules(JPEG REQUIRED QUIET IMPORTED_TARGET libjpeg)
pkg_check_modules(PANGO REQUIRED QUIET IMPORTED_TARGET pangocairo pangoft2 cairo-ft fontconfig)
pkg_check_modules(PNG REQUIRED QUIET IMPORTED_TARGET libpng)
pkg_check_modules(PUGIXML REQUIRED QUIET IMPORTED_TARGET pugixml)
pkg_check_modules(SDL REQUIRED QUIET IMPORTED_TARGET sdl2 SDL2_image)
pkg_check_modules(SQLITE REQUIRED QUIET IMPORTED_TARGET sqlite3)
pkg_check_modules(ZLIB REQUIRED QUIET IMPORTED_TARGET zlib)
pkg_check_modules(ZXING REQUIRED QUIET IMPORTED_TARGET zxing)

# These two have no metadata worth asking for: their headers are on the standard path.
add_library(fmt INTERFACE)
target_link_libraries(fmt INTERFACE -lfmt)
add_library(boost_json INTERFACE)
target_link_libraries(boost_json INTERFACE -lboost_json)
