#include "ui/missions/DailyTownDetails.h"

#include <optional>

#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/POITemplate.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"

namespace qorv {

QORV_DESCRIBE(DailyTownDetails) {
  QORV_FIELDS(m_nameTxt, m_levelTxt, m_factionIcon);
}

DailyTownDetails::DailyTownDetails() = default;
DailyTownDetails::~DailyTownDetails() = default;

static Ref<LocalizationText> NameOf(const MapPOITemplate& a_poi) {
  const Ref<TemplateObject> list = GameSettings::Game().POIInfoListTemplate();
  const auto* points = dynamic_cast<const POIInfoListTemplate*>(list.Get());
  POITemplate* point = points ? points->GetPOIInfo(a_poi.m_poiLocation) : nullptr;
  return point && point->POIInfo() ? point->POIInfo()->m_name : nullptr;
}

// Region ids start at 1.
static std::optional<Enums::FACTION> FactionOf(int32_t a_regionID) {
  using enum Enums::FACTION;
  constexpr Enums::FACTION c_factions[] = {MILITARY, TECH, SCRAPPER, MUTANT, ALIEN};
  if (a_regionID < 1 || a_regionID > static_cast<int32_t>(std::size(c_factions))) return std::nullopt;
  return c_factions[a_regionID - 1];
}

void DailyTownDetails::Init(const MapPOITemplate& a_poiTemplate) {
  if (m_nameTxt) UIUtils::SetText(m_nameTxt, NameOf(a_poiTemplate));
  UIUtils::SetMadlibArgs(m_levelTxt, "NUM", std::to_string(a_poiTemplate.m_unlockPlayerLevel), true);

  const std::optional<Enums::FACTION> faction = FactionOf(a_poiTemplate.m_regionID);
  UIUtils::SetActive(m_factionIcon, faction.has_value());
  if (faction) SpriteDisplayData::UpdateImage(m_factionIcon, GameSettings::Tokens().GetIconForFaction(*faction, true));
}

}  // namespace qorv
