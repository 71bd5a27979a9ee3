// A tile with something that an offer or a safe holds.
#pragma once

#include "engine/scene/Component.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/GameDataContainer.h"

namespace qorv {

class DMDisplayEntry final : public Component {
  QORV_TYPE(DMDisplayEntry, Component)
 public:
  void Init(const SafeTemplate::LootEntry& a_entry, TokenSize a_size, bool a_useAlacarteBG, bool a_showX);
  void SetItemNameActive(bool a_active);
  void SetQuantityActive(bool a_active);
};

}  // namespace qorv
