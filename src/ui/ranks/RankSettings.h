// The appearance of PvP ranks and reward bands. Loaded from the content and referenced by QorvSimClient.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/content/TemplateObject.h"
#include "engine/view/Color32.h"
#include "foundation/types/Enums.h"

namespace qorv {

class LocalizationText;

class RankSettings final : public TemplateObject {
  QORV_TYPE(RankSettings, TemplateObject)
 public:
  using Band = Enums::SURVIVALREWARDBAND;

  struct RankBankSpriteInfo {
    QORV_STRUCT(RankBankSpriteInfo)
    int32_t m_spriteDisplayDataTID = 0;
    Enums::SURVIVALREWARDBAND m_rewardBand = Enums::SURVIVALREWARDBAND::NONE;  // NONE: matches any band
    int32_t m_tier = 0;
    bool m_small = false;
  };

  RankSettings();
  ~RankSettings() override;

  // The displayed rating is the server's rating plus this amount per rank.
  int32_t EloAmountRankMultiplier() const { return m_eloAmountRankMultiplier; }

  // Returns the id of a sprite template, or 0 if there is none.
  int32_t GetIconForPVPRank(int32_t a_rank, Band a_rewardBand, bool a_smallIcon) const;
  // Returns transparent black for NONE. Numbers are clamped to the valid bands.
  Color32 GetColorForBand(Band a_band) const;
  Color32 GetColorForBand(int32_t a_band) const { return GetColorForBand(Clamp(a_band)); }
  // Return null for NONE.
  LocalizationText* GetTextForBand(Band a_band) const;
  LocalizationText* GetTextForBand(int32_t a_band) const { return GetTextForBand(Clamp(a_band)); }
  LocalizationText* GetTierTextForBand(Band a_band) const;
  LocalizationText* GetTierTextForBand(int32_t a_band) const { return GetTierTextForBand(Clamp(a_band)); }

 private:
  static Band Clamp(int32_t a_band);
  static Ref<LocalizationText> BandText(const char* a_key);

  std::vector<RankBankSpriteInfo> m_rankBandInfo;
  int32_t m_eloAmountRankMultiplier = 1000;
  Color32 m_bronzeColor{138, 110, 74};
  Color32 m_silverColor{105, 105, 105};
  Color32 m_goldColor{199, 76, 83};
  Color32 m_platinumColor{197, 197, 197};
  Color32 m_diamondColor{74, 179, 214};
  Ref<LocalizationText> m_bronzeRewardName = BandText("Bronze");
  Ref<LocalizationText> m_silverRewardName = BandText("Silver");
  Ref<LocalizationText> m_goldRewardName = BandText("Gold");
  Ref<LocalizationText> m_platinumRewardName = BandText("Platinum");
  Ref<LocalizationText> m_diamondRewardName = BandText("Diamond");
  Ref<LocalizationText> m_bronzeTierRewardName = BandText("BronzeTier");
  Ref<LocalizationText> m_silverTierRewardName = BandText("SilverTier");
  Ref<LocalizationText> m_goldTierRewardName = BandText("GoldTier");
  Ref<LocalizationText> m_platinumTierRewardName = BandText("PlatinumTier");
  Ref<LocalizationText> m_diamondTierRewardName = BandText("DiamondTier");
};

}  // namespace qorv
