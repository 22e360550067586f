/*
 * With AddressSanitizer, pins the loaded graphics driver and tells the leak checker to pass over
 * it; in other builds the function does nothing.
 */
#include "platform/render/DriverLeaks.h"

#ifdef __SANITIZE_ADDRESS__
#include <dlfcn.h>
#include <link.h>

#include <string_view>

extern "C" const char* __lsan_default_suppressions() { return "leak:_dri.so\n"; }

void KeepDriverLoaded() {
    dl_iterate_phdr(
        [](dl_phdr_info* library, std::size_t, void*) {
            const std::string_view name = library->dlpi_name;
            // RTLD_NOLOAD loads nothing new, and RTLD_NODELETE keeps the library mapped even after
            // its last dlclose, so leaks can still be matched to its name.
            if (name.ends_with("_dri.so")) dlopen(library->dlpi_name, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
            return 0;
        },
        nullptr);
}
#else
void KeepDriverLoaded() {}
#endif
