// Small components that display a rarity.
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Label;
class LocalizationText;
class QVImage;
class TowerDataTemplate;
class UnitTemplate;

// Shows the objects of one rarity and hides those of the others.
class RarityCollection final : public Component {
  QORV_TYPE(RarityCollection, Component)
 public:
  Enums::RARITY Rarity() const { return m_rarity; }
  void SetRarity(Enums::RARITY a_rarity);
  void UpdateRarityVisibility();

 private:
  // Set by the .tree file.
  std::vector<Ref<SceneObject>> m_starter;
  std::vector<Ref<SceneObject>> m_common;
  std::vector<Ref<SceneObject>> m_rare;
  std::vector<Ref<SceneObject>> m_epic;
  std::vector<Ref<SceneObject>> m_legendary;
  Enums::RARITY m_rarity = Enums::RARITY::NONE;
};

// Lets an animation set the picture of a rarity.
class RarityImageSwitcher final : public Component {
  QORV_TYPE(RarityImageSwitcher, Component)
 public:
  // Called by name from .tree and .graph files.
  void Animator_SetRarityImage(int32_t a_rarity);

 private:
  // Set by the .tree file.
  Ref<QVImage> m_image;  // null: the QVImage of the same object
};

// A row of a reward: token, name and quantity.
class TokenRewardEntry final : public Component {
  QORV_TYPE(TokenRewardEntry, Component)
 public:
  void InitUnit(UnitTemplate* a_unit, LocalizationText* a_text, int32_t a_quantity);
  void InitTower(TowerDataTemplate* a_tower, LocalizationText* a_text, int32_t a_quantity);
  void SetQuantityActive(bool a_active);
  void SetItemNameActive(bool a_active);

 private:
  void ShowToken(int32_t a_icon, Enums::RARITY a_rarity);
  void ShowTexts(LocalizationText* a_text, int32_t a_quantity);

  // Set by the .tree file.
  Ref<QVImage> m_rarityImage;
  Ref<QVImage> m_tokenImage;
  Ref<Label> m_titleText;
  Ref<Label> m_quantityText;
};

}  // namespace qorv
