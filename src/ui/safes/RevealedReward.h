// One reward after the other, as the reveal of safes shows it beside its name and number: on its panel, in 3D, and with
// the strengths of a booster. The player's balance holds the rewards of the whole safe already, so gold is counted
// here.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "foundation/types/Enums.h"

namespace qorv {

class LootTableReward;
class LootTableRewards;
class ResourceShowerSettings;
class SafeOpenDMBadge;
class SafeOpenRewardsPanel;
class TexturePicture;

class RevealedReward {
 public:
  RevealedReward();
  ~RevealedReward();

  // Throws for what cannot be shown. a_safe: all that came out with it.
  void Show(LootTableReward& a_reward, const LootTableRewards& a_safe, SafeOpenRewardsPanel& a_panel);
  // A unit or tower that is new, or what a booster helps; a_picture is hidden when there is no model.
  void ShowModel(const Ref<TexturePicture>& a_picture) const;
  bool IsBooster() const { return m_isBooster; }  // one that the content knows
  bool IsNewUnit() const { return m_isNewUnit; }
  int32_t TownExperience() const;  // that a new unit has brought

  // Its amount runs, and flies to its bar.
  void Count(ResourceShowerSettings* a_showers);

  // a_badges: template ids, one for each strength.
  void AddBadge(size_t a_index, const std::vector<int32_t>& a_badges, SceneObject* a_place);
  void RemoveBadges();
  void Forget();

 private:
  Ref<SafeOpenRewardsPanel> m_panel;
  bool m_isBooster = false;
  bool m_isNewUnit = false;
  int32_t m_gold = 0;  // the balance as far as it was revealed
  std::vector<Ref<SafeOpenDMBadge>> m_badges;
};

}  // namespace qorv
