// One level of a meteor in the rank rewards, with the rarities of its artifacts beside each other.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "ui/safes/MeteorRankData.h"

namespace qorv {

class Label;
class Material;
class Picture;

class MeteorLevelEntry final : public Component {
  QORV_TYPE(MeteorLevelEntry, Component)
 public:
  MeteorLevelEntry();
  ~MeteorLevelEntry() override;

  // a_mustShowRarities: those of any level, so that all levels have the same columns.
  void Init(const MeteorRankData::MeteorLevelInfo& a_levelInfo, const std::vector<Enums::RARITY>& a_mustShowRarities);

 private:
  // Set in the tree.
  Ref<Label> m_levelText;
  Ref<SceneObject> m_meteorRarityParent;
  int32_t m_meteorRarityEntryTID = 0;
};

class MeteorRarityEntry final : public Component {
  QORV_TYPE(MeteorRarityEntry, Component)
 public:
  MeteorRarityEntry();
  ~MeteorRarityEntry() override;

  void Init(const MeteorRankData::RarityChance& a_chance);
  void InitGrayscale();  // this level has none of it

 private:
  // Set in the tree.
  Ref<Label> m_rarityText;
  Ref<Label> m_chanceText;
  Ref<Picture> m_background;
  Ref<Material> m_grayscaleMaterial;
};

}  // namespace qorv
