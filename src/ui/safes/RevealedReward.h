// One reward after the other, as the reveal of safes shows it beside its name and number: on its panel, in 3D, and with
// the strengths of a booster. The player holds the rewards of all safes already, so what is still covered is taken off
// again.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "foundation/types/Enums.h"

namespace qorv {

class LootTableReward;
class ResourceShowerSettings;
class SafeOpenDMBadge;
class SafeOpenRewardsPanel;
class TexturePicture;

class RevealedReward {
 public:
  RevealedReward();
  ~RevealedReward();

  // Throws for what cannot be shown. a_covered: all that comes after it.
  void Show(LootTableReward& a_reward, const std::vector<Ref<LootTableReward>>& a_covered,
            SafeOpenRewardsPanel& a_panel);
  // A unit or tower that is new, or what a booster helps; a_picture is hidden when there is no model.
  void ShowModel(const Ref<TexturePicture>& a_picture) const;
  bool IsBooster() const { return m_isBooster; }  // one that the content knows
  bool IsNewUnit() const { return m_isNewUnit; }

  // Its amount runs, and flies to its bar.
  void Count(ResourceShowerSettings* a_showers);

  // a_badges: template ids, one for each strength.
  void AddBadge(size_t a_index, const std::vector<int32_t>& a_badges, SceneObject* a_place);
  void RemoveBadges();

 private:
  Ref<SafeOpenRewardsPanel> m_panel;
  bool m_isBooster = false;
  bool m_isNewUnit = false;
  int32_t m_balance = 0;  // of what it brings, with it; for tokens that of gold, without theirs
  std::vector<Ref<SafeOpenDMBadge>> m_badges;
};

}  // namespace qorv
