#include "engine/window/DriverMemory.h"

#ifdef __SANITIZE_ADDRESS__

#include <dlfcn.h>
#include <link.h>
#include <sanitizer/lsan_interface.h>

namespace qorv {

DriverMemory::DriverMemory() {
  __lsan_disable();
}
DriverMemory::~DriverMemory() {
  __lsan_enable();
}

void DriverMemory::KeepLoaded() {
  // The leak check searches the memory of the driver's threads for pointers, so the driver must remain loaded.
  dl_iterate_phdr(
      [](dl_phdr_info* a_library, size_t, void*) {
        dlopen(a_library->dlpi_name, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
        return 0;
      },
      nullptr);
}

}  // namespace qorv

#else

namespace qorv {

DriverMemory::DriverMemory() {}
DriverMemory::~DriverMemory() {}
void DriverMemory::KeepLoaded() {}

}  // namespace qorv

#endif
