// Test programs with windows show them nowhere.
#include <cstdlib>

static const int isOffScreen = setenv("QT_QPA_PLATFORM", "offscreen", 0);

// What libraries of the system never free, named one by one.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\n";
}
extern "C" const char* __lsan_default_options() {
    return "print_suppressions=0";
}
