// An interface for components whose template needs other templates. If a template is loaded in advance, OnPrecache is
// called on each of its components, which should load what they will need.
#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class IPrecache {
 public:
  virtual ~IPrecache() = default;
  virtual void OnPrecache(bool a_async) = 0;
};

// Keeps one copy of each listed template ready. Always loads synchronously, even if a_async is true.
class PrecacheBehaviour final : public Component, public IPrecache {
  QORV_TYPE(PrecacheBehaviour, Component)
 public:
  void OnCreated() override { OnPrecache(false); }
  void OnPrecache(bool a_async) override;

 private:
  std::vector<int32_t> m_precacheTIDs;
};

}  // namespace qorv
