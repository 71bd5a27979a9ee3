// Makes the managers of the authored data. At the start their manifests are loaded ahead of time, over several frames;
// whoever needs them earlier makes them at once. Made again they take the place of those before.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/routines/Routine.h"

namespace qorv {

class EngineObject;

struct CreateQorvGameManagers {
  // Hears of each manifest that is loaded: its id, the asset, and how many of how many.
  using Progress = std::function<void(int32_t a_tid, EngineObject* a_object, int32_t a_itemNum, int32_t a_itemCount)>;

  static Routine CreateManagersAsync(Progress a_progressCallback);
  static void CreateManagers();
  static bool Loaded() { return s_loaded; }

 private:
  static inline bool s_loaded = false;
};

}  // namespace qorv
