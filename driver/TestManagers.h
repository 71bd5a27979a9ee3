// Creates all data managers, as the start of the game does. For tests and benchmarks, while the content folder is
// empty: the managers then have no records.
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
