/*
 * Wraps `dlopen` and `dlsym` so that a failure becomes an exception with the loader's message; the
 * handle stays open, keeping found addresses valid.
 */
#include "engine/system/LateLibrary.h"

#include <dlfcn.h>

#include <stdexcept>

namespace quillon {

LateLibrary::LateLibrary(const char* file) : handle_(dlopen(file, RTLD_LAZY | RTLD_LOCAL)) {
  if (!handle_) throw std::runtime_error(dlerror());
}

LateLibrary::Symbol LateLibrary::Find(const char* name) const {
  void* address = dlsym(handle_, name);
  if (!address) throw std::runtime_error(dlerror());
  return {address};
}

}  // namespace quillon
