// Graphics drivers keep memory until the program ends. The sanitizers tell whose it is only while the driver's
// code is still there, so nothing is unloaded.
extern "C" int dlclose(void*) { return 0; }

extern "C" const char* __lsan_default_suppressions() {
    return "leak:libEGL\n"
           "leak:libGLX\n"
           "leak:libLLVM\n"
           "leak:_dri.so\n"
           "leak:libgallium\n"
           "leak:libdbus\n"; // SDL asks it for a desktop's session, also where there is none
}
