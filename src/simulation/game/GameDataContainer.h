// Values and icons for the whole game that belong to no manager. Use GameDataContainer::Instance() to access them.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/content/TemplateObject.h"
#include "foundation/types/Enums.h"

namespace qorv {

class LocalizationText;
class ResourceData;
class Sprite;

class RarityIconData : public Object {
  QORV_TYPE(RarityIconData, Object)
 public:
  RarityIconData() = default;
  RarityIconData(Enums::RARITY a_rarity, int32_t a_iconTID) : m_rarity(a_rarity), m_iconTID(a_iconTID) {}
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
  int32_t m_iconTID = 0;
};

enum class TokenSize : int32_t { Small, Medium, Large };
QORV_ENUM(TokenSize)

// Icons by rarity. If a list has fewer icons than there are rarities, the lowest rarities share its first icon.
class TokenIconData : public Object {
  QORV_TYPE(TokenIconData, Object)
 public:
  std::vector<int32_t> m_smallTokenIcons;
  std::vector<int32_t> m_mediumTokenIcons;
  std::vector<int32_t> m_largeTokenIcons;
};

class GameDataContainer : public TemplateObject {
  QORV_TYPE(GameDataContainer, TemplateObject)
 public:
  GameDataContainer();
  ~GameDataContainer() override;
  static GameDataContainer* Instance();  // null outside the game scene

  int32_t GetMeteorRarityIcon(Enums::RARITY a_rarity) const;  // 0 if there is no icon
  int32_t GetRarityBackground(Enums::RARITY a_rarity) const;
  // Return the assets of m_dmOfferSettingsTID, m_meteorRankDataTID and m_poiInfoListTemplateTID, or null.
  Ref<TemplateObject> DMOfferSettings() const;
  Ref<TemplateObject> MeteorRankData() const;
  Ref<TemplateObject> POIInfoListTemplate() const;
  void CachePOIInfoListTemplate() const;  // loads the asset in the background before the map needs it
  static int32_t GetIndexFromRarity(int32_t a_listLength, Enums::RARITY a_rarity);
  static int32_t GetTokenIcon(const TokenIconData& a_data, TokenSize a_size, Enums::RARITY a_rarity);
  int32_t GetBlankTokenIcon(TokenSize a_size, Enums::RARITY a_rarity) const {
    return GetTokenIcon(*m_blankTokenIcons, a_size, a_rarity);
  }
  int32_t GetGenericTokenIcon(TokenSize a_size, Enums::RARITY a_rarity) const {
    return GetTokenIcon(*m_genericTokenIcons, a_size, a_rarity);
  }
  int32_t GetUnitTokenIcon(TokenSize a_size, Enums::RARITY a_rarity) const {
    return GetTokenIcon(*m_unitTokenIcons, a_size, a_rarity);
  }
  int32_t GetTowerTokenIcon(TokenSize a_size, Enums::RARITY a_rarity) const {
    return GetTokenIcon(*m_towerTokenIcons, a_size, a_rarity);
  }
  int32_t GetArtifactTokenIcon(TokenSize a_size, Enums::RARITY a_rarity) const {
    return GetTokenIcon(*m_artifactTokenIcons, a_size, a_rarity);
  }
  int32_t GetTokenCoverIcon(Enums::RARITY a_rarity) const;

  int32_t m_maxLevelShowTips = 5;
  float m_inactivityTime = 600;  // seconds
  float m_secondsToShowGuildSafeNotif = 3600;
  float m_unitMinDragXAngle = 10;  // degrees
  float m_crystalMinDragYAngle = 10;
  int32_t m_meteorRankDataTID = 0;
  int32_t m_dmOfferSettingsTID = 0;
  int32_t m_pvpDailyMissionID = 1007;
  int32_t m_dailyMissionGroupID = 1;
  int32_t m_surveryPopupTID = 0;
  std::string m_firstSurveryTriggerPOIMap;
  std::vector<std::string> m_secondSurveyTriggerMaps;
  int32_t m_numMapsForSecondSurvey = 6;
  Ref<ResourceData> m_surveyReward;
  int32_t m_poiInfoListTemplateTID = 0;
  std::vector<Ref<RarityIconData>> m_meteorRarityImages;
  std::vector<Ref<RarityIconData>> m_rarityBackgroundImages;
  std::vector<Ref<Sprite>> m_rankIcons;
  Ref<TokenIconData> m_blankTokenIcons;
  Ref<TokenIconData> m_genericTokenIcons;
  Ref<TokenIconData> m_unitTokenIcons;
  Ref<TokenIconData> m_towerTokenIcons;
  Ref<TokenIconData> m_artifactTokenIcons;
  std::vector<int32_t> m_tokenCoverIcons;
  float m_destroyBuildingsSpacingTime = 0.2f;  // seconds between destroyed buildings at the end of a battle
  float m_pvpCombatStartTimer = 60;            // seconds
  int32_t m_stunnedCitizenFXTID = 0;
  int32_t m_stunnedTowerFXTID = 0;
  int32_t m_emptyGuildIconTID = 0;
  Ref<LocalizationText> m_guildSafeNextTierPNTitle;
  Ref<LocalizationText> m_guildSafeNextTierPNBody;
};

// Scores for how well a unit fights against each tower.
class UnitRecommendationTemplate : public Object {
  QORV_TYPE(UnitRecommendationTemplate, Object)
 public:
  struct Matchup {
    int32_t m_key = 0;  // template id of the tower
    int32_t m_value = 0;
  };

  UnitRecommendationTemplate(int32_t a_unitTemplateID, std::vector<float> a_slotWeights,
                             std::vector<Matchup> a_matchupMap, std::string a_tag)
      : m_unitTemplateID(a_unitTemplateID),
        m_slotWeights(std::move(a_slotWeights)),
        m_matchupMap(std::move(a_matchupMap)),
        m_Tag(std::move(a_tag)) {}

  int32_t GetTowerMatchupScore(int32_t a_towerTemplateID) const;  // the last entry counts if a tower has several
  bool IsMatchupDefined(int32_t a_towerTemplateID) const;

  int32_t m_unitTemplateID;
  std::vector<float> m_slotWeights;
  std::vector<Matchup> m_matchupMap;
  std::string m_Tag;
};

struct MathUtils {
  // Returns a_max if a_min is greater than a_max.
  static int32_t Clamp(int32_t a_value, int32_t a_min, int32_t a_max);
};

}  // namespace qorv
