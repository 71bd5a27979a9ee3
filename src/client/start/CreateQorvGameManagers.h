// Creates the managers for all game data. CreateManagersAsync first loads their manifests over several frames.
// CreateManagers creates them immediately. New managers replace existing ones.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/routines/Routine.h"

namespace qorv {

class EngineObject;

struct CreateQorvGameManagers {
  // Called after each manifest with its template id, the loaded asset, the number of manifests loaded so far and the
  // total number.
  using Progress = std::function<void(int32_t a_tid, EngineObject* a_object, int32_t a_itemNum, int32_t a_itemCount)>;

  static Routine CreateManagersAsync(Progress a_progressCallback);
  static void CreateManagers();
  static bool Loaded() { return s_loaded; }

 private:
  static inline bool s_loaded = false;
};

}  // namespace qorv
