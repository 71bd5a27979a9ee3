// Templates can name others that must be ready with them: whatever loads a template ahead of its use asks each of its
// components that is an IPrecache to do the same for what it will need.
#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class IPrecache {
 public:
  virtual ~IPrecache() = default;
  virtual void OnPrecache(bool a_async) = 0;
};

// Has one copy of each listed template ready. It never waits with that, whatever it is told.
class PrecacheBehaviour final : public Component, public IPrecache {
  QORV_TYPE(PrecacheBehaviour, Component)
 public:
  void OnCreated() override { OnPrecache(false); }
  void OnPrecache(bool a_async) override;

 private:
  std::vector<int32_t> m_precacheTIDs;
};

}  // namespace qorv
