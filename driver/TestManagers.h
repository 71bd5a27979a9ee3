// Creates all data managers for tests and benchmarks, without any records. The content folder must be empty.
#pragma once

#include "foundation/logging/Log.h"
#include "foundation/types/Types.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

inline void CreateEmptyManagers() {
  const LogLevel level = CoreManager::SubSys.Level.exchange(LogLevel::Error);  // no warnings of missing manifests
  for (const TypeInfo* manager : Types::Derived(CoreManager::StaticType())) {
    if (manager->CanCreate()) manager->Create();  // CoreManager stores the instance
  }
  CoreManager::SubSys.Level = level;
}

}  // namespace qorv
