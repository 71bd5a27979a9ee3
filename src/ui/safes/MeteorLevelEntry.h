// A row of the rank rewards screen: one level of a meteor with the chance of each artifact rarity.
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

  // a_mustShowRarities: the rarities that occur at any level. Each gets a column in every row.
  void Init(const MeteorRankData::MeteorLevelInfo& a_levelInfo, const std::vector<Enums::RARITY>& a_mustShowRarities);

 private:
  // Set by the .tree file.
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
  void InitGrayscale();  // for a rarity that does not occur at this level

 private:
  // Set by the .tree file.
  Ref<Label> m_rarityText;
  Ref<Label> m_chanceText;
  Ref<Picture> m_background;
  Ref<Material> m_grayscaleMaterial;
};

}  // namespace qorv
