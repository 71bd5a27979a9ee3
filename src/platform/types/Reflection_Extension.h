// Caches the lists of modules and types until 10 seconds after their last use. The returned lists never change.
// Thread-safe.
#pragma once

#include "platform/types/TypeExtension.h"

namespace qorv {

class Routine;

struct Reflection_Extension {
  static constexpr float CACHE_EXPIRE_SECONDS = 10.0f;

  static ModuleList GetCachedAssemblies();
  static TypeList GetCachedTypes(const std::string& a_module);
  static void StartCleanUpTimer(bool a_canStart);
  static void ClearCache();

 private:
  static Routine TimeOut();
};

}  // namespace qorv
