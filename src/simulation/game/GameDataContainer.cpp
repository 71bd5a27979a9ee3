/*
 * Looks up game-wide icons and templates in one authored container, which Instance fetches from
 * the ClientPort. Icons are found in two ways: FindIcon searches entries that name their rarity,
 * while ByRarity computes a position in a plain list through GetIndexFromRarity. Templates are
 * stored as ids and resolved through Content on request. The file also holds the tower matchup
 * lookup and an integer clamp.
 */
#include "simulation/game/GameDataContainer.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/view/Sprite.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "serialization/ports/AssetPort.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/ports/ClientPort.h"

namespace qorv {

QORV_DESCRIBE_ENUM(TokenSize) {
  QORV_MEMBERS(TokenSize, Small, Medium, Large);
}
QORV_DESCRIBE(RarityIconData) {
  QORV_FIELDS(m_rarity, m_iconTID);
}
QORV_DESCRIBE(TokenIconData) {
  QORV_FIELDS(m_smallTokenIcons, m_mediumTokenIcons, m_largeTokenIcons);
}
QORV_DESCRIBE(GameDataContainer) {
  QORV_FIELDS(m_maxLevelShowTips, m_inactivityTime, m_secondsToShowGuildSafeNotif, m_unitMinDragXAngle,
              m_crystalMinDragYAngle, m_meteorRankDataTID, m_dmOfferSettingsTID, m_pvpDailyMissionID,
              m_dailyMissionGroupID, m_surveryPopupTID, m_firstSurveryTriggerPOIMap, m_secondSurveyTriggerMaps,
              m_numMapsForSecondSurvey, m_surveyReward, m_poiInfoListTemplateTID, m_meteorRarityImages,
              m_rarityBackgroundImages, m_rankIcons, m_blankTokenIcons, m_genericTokenIcons, m_unitTokenIcons,
              m_towerTokenIcons, m_artifactTokenIcons, m_tokenCoverIcons, m_destroyBuildingsSpacingTime,
              m_pvpCombatStartTimer, m_stunnedCitizenFXTID, m_stunnedTowerFXTID, m_emptyGuildIconTID,
              m_guildSafeNextTierPNTitle, m_guildSafeNextTierPNBody);
}
QORV_DESCRIBE(UnitRecommendationTemplate) {}

// The inline token icon getters dereference these five objects without a test, so they must exist
// even if no icons have been authored.
GameDataContainer::GameDataContainer()
    : m_blankTokenIcons(New<TokenIconData>()),
      m_genericTokenIcons(New<TokenIconData>()),
      m_unitTokenIcons(New<TokenIconData>()),
      m_towerTokenIcons(New<TokenIconData>()),
      m_artifactTokenIcons(New<TokenIconData>()) {}
// Defined here because the header only forward-declares classes such as Sprite and
// LocalizationText, which the Ref fields refer to.
GameDataContainer::~GameDataContainer() = default;

GameDataContainer* GameDataContainer::Instance() {
  return ClientPort::Get().GameData();
}

// The first entry with the rarity wins if there are several. The entries themselves must not be
// null.
static int32_t FindIcon(const std::vector<Ref<RarityIconData>>& a_icons, Enums::RARITY a_rarity) {
  const auto found = std::ranges::find_if(a_icons, [&](const auto& a_icon) { return a_icon->m_rarity == a_rarity; });
  return found == a_icons.end() ? 0 : (*found)->m_iconTID;
}

static Ref<TemplateObject> FindTemplate(int32_t a_id) {
  // Id 0 means that no template is set, so Content is not asked for it.
  if (a_id == 0) return nullptr;
  const Ref<EngineObject> asset = Content::Resolve(TemplateObject::StaticType(), std::to_string(a_id));
  return As<TemplateObject>(asset.Get());
}
Ref<TemplateObject> GameDataContainer::DMOfferSettings() const {
  return FindTemplate(m_dmOfferSettingsTID);
}
Ref<TemplateObject> GameDataContainer::MeteorRankData() const {
  return FindTemplate(m_meteorRankDataTID);
}
Ref<TemplateObject> GameDataContainer::POIInfoListTemplate() const {
  return FindTemplate(m_poiInfoListTemplateTID);
}

void GameDataContainer::CachePOIInfoListTemplate() const {
  constexpr int64_t c_milliseconds = 50;  // time budget per frame
  // The result is not needed here. A later POIInfoListTemplate call resolves the asset by itself,
  // whether or not this request has finished.
  const auto nobodyWaits = [](auto&&...) {};
  AssetPort::Get().CacheAssetsAsync({m_poiInfoListTemplateTID}, 1, nobodyWaits, nobodyWaits, c_milliseconds,
                                    LoadPriority::High, FlushMethod::Remove);
}

int32_t GameDataContainer::GetMeteorRarityIcon(Enums::RARITY a_rarity) const {
  return FindIcon(m_meteorRarityImages, a_rarity);
}
int32_t GameDataContainer::GetRarityBackground(Enums::RARITY a_rarity) const {
  return FindIcon(m_rarityBackgroundImages, a_rarity);
}

// Aligns the end of the list with the highest rarity. For 3 icons, rarity value 4 gives 3 + 4 - 5
// = 2, the last icon, and value 1 gives -1, which is raised to 0, the first icon. An empty list
// also gives 0, which is no valid position in it.
int32_t GameDataContainer::GetIndexFromRarity(int32_t a_listLength, Enums::RARITY a_rarity) {
  constexpr int32_t c_rarities = 5;
  return std::max(0, a_listLength + static_cast<int32_t>(a_rarity) - c_rarities);
}

static int32_t ByRarity(const std::vector<int32_t>& a_icons, Enums::RARITY a_rarity) {
  // The checked access throws std::out_of_range for an empty list, in contrast to FindIcon, which
  // returns 0 when it finds nothing.
  return a_icons.at(
      static_cast<size_t>(GameDataContainer::GetIndexFromRarity(static_cast<int32_t>(a_icons.size()), a_rarity)));
}

int32_t GameDataContainer::GetTokenIcon(const TokenIconData& a_data, TokenSize a_size, Enums::RARITY a_rarity) {
  switch (a_size) {
    case TokenSize::Small:
      return ByRarity(a_data.m_smallTokenIcons, a_rarity);
    case TokenSize::Medium:
      return ByRarity(a_data.m_mediumTokenIcons, a_rarity);
    case TokenSize::Large:
      return ByRarity(a_data.m_largeTokenIcons, a_rarity);
  }
  // Reached only if a_size holds a number that is none of the three enumerators.
  return 0;
}

int32_t GameDataContainer::GetTokenCoverIcon(Enums::RARITY a_rarity) const {
  return ByRarity(m_tokenCoverIcons, a_rarity);
}

int32_t UnitRecommendationTemplate::GetTowerMatchupScore(int32_t a_towerTemplateID) const {
  // Searches from the back, so with the entries (7, 2) and (7, 5) tower 7 scores 5. A missing
  // tower scores 0, which an authored entry may also hold; IsMatchupDefined tells the two cases
  // apart.
  const auto found = std::find_if(m_matchupMap.rbegin(), m_matchupMap.rend(),
                                  [&](const Matchup& a_entry) { return a_entry.m_key == a_towerTemplateID; });
  return found == m_matchupMap.rend() ? 0 : found->m_value;
}
bool UnitRecommendationTemplate::IsMatchupDefined(int32_t a_towerTemplateID) const {
  return std::ranges::count(m_matchupMap, a_towerTemplateID, &Matchup::m_key) > 0;
}

int32_t MathUtils::Clamp(int32_t a_value, int32_t a_min, int32_t a_max) {
  // The upper limit is applied last and therefore wins: Clamp(5, 8, 3) first becomes 8 and then 3.
  return std::min(a_max, std::max(a_min, a_value));
}

}  // namespace qorv
