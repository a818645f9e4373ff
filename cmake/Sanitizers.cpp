// Graphics drivers keep some memory until the program ends. The leak checker can only recognise it as the driver's
// while the driver's library is loaded, so this build never unloads libraries.
extern "C" int dlclose(void*) { return 0; }

extern "C" const char* __lsan_default_suppressions() {
    return "leak:libEGL\n"
           "leak:libGLX\n"
           "leak:libLLVM\n"
           "leak:_dri.so\n"
           "leak:libgallium\n"
           "leak:libdbus\n"; // SDL uses it to look for a desktop session
}
