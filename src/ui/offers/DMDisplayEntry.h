// A tile with something that an offer or a safe holds: its picture over the colours of its rarity, its name, and how
// many.
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/GameDataContainer.h"

namespace qorv {

class Label;
class Picture;

class DMDisplayEntry final : public Component {
  QORV_TYPE(DMDisplayEntry, Component)
 public:
  DMDisplayEntry();
  ~DMDisplayEntry() override;

  // Tokens of any units or towers of a rarity.
  void Init(const SafeTemplate::LootEntry& a_entry, TokenSize a_size, bool a_useAlacarteBG, bool a_showX);

  Enums::RARITY Rarity() const { return m_rarity; }
  bool IsUnit() const { return m_isUnit; }
  bool IsTower() const { return m_isTower; }
  void SetItemNameActive(bool a_active);
  void SetQuantityActive(bool a_active);

 private:
  void ShowQuantity(int32_t a_quantity, bool a_showX);
  void ShowRarity(bool a_useAlacarteBG);

  // Set in the tree; each may be missing.
  Ref<Label> m_quantityText;
  Ref<Label> m_itemNameText;
  Ref<Picture> m_typeIcon;
  std::vector<Ref<Picture>> m_extraCardImages;
  Ref<Picture> m_bgImage;
  Ref<SceneObject> m_freeObject;
  Ref<Picture> m_tokenCoverImage;
  Ref<Picture> m_glowImage;

  Enums::RARITY m_rarity = Enums::RARITY::COMMON;
  bool m_isUnit = false;
  bool m_isTower = false;
};

}  // namespace qorv
