// Part of WorldRegionTownNameHUDUI: the showers of icons for the player's gains.
#include <algorithm>
#include <ranges>
#include <utility>

#include "assets/AssetCacher.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "platform/pools/PrefillHelper.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/ResourceShower.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

using RARITY = Enums::RARITY;
using RTYPE = Enums::RTYPE;

ResourceShower* WorldRegionTownNameHUDUI::NewShower(int32_t a_tid, Vector3 a_startPosition) {
  AssetCacher* cacher = AssetCacher::Instance();
  const Ref<SceneObject> look = cacher && a_tid != 0 ? cacher->CacheAsset(a_tid) : nullptr;
  if (!look) return nullptr;
  SceneObject* object = SceneObject::Clone(*look, Owner().Parent());
  object->SetPosition(a_startPosition);
  auto* shower = object->Get<ResourceShower>();
  if (shower) {
    m_showers.emplace_back(shower);
  } else {
    Destroy(object);
  }
  return shower;
}

void WorldRegionTownNameHUDUI::GenerateResourceShower(Vector3 a_startPosition, Enums::RTYPE a_resourceType,
                                                      int32_t a_amount, int32_t a_finalAmount,
                                                      ResourceShowerSettings* a_showerSettings,
                                                      ResourceBarPanel* overrideResBar, bool a_isTownXP,
                                                      Enums::RARITY a_tokenRarity) {
  if (a_amount < 1) return;
  if (a_resourceType == RTYPE::NONE && !a_isTownXP && a_tokenRarity == RARITY::NONE) return;
  const PlayerData* player = PlayerData::Current();
  if (a_resourceType != RTYPE::NONE && a_finalAmount < 0 && player) {
    a_finalAmount = player->Info->GetResourceBalance(a_resourceType);
  }
  const int32_t tid = GameSettings::Screens().GetShowerTID(a_resourceType, a_isTownXP, a_tokenRarity);
  ResourceShower* shower = NewShower(tid, a_startPosition);
  if (!shower) return;
  if (a_isTownXP) {
    SceneObject* target = m_TownNameplate ? m_TownNameplate->GetAttractionPoint() : nullptr;
    shower->Init(target, a_resourceType, a_amount, -1, a_showerSettings, overrideResBar, true, a_tokenRarity, nullptr);
  } else if (a_tokenRarity != RARITY::NONE) {
    SceneObject* target = Screens::TownHUD() ? Screens::TownHUD()->LibraryButtonAttractionPoint() : nullptr;
    shower->Init(target, a_resourceType, a_amount, -1, a_showerSettings, overrideResBar, false, a_tokenRarity, nullptr);
  } else {
    shower->Init(a_resourceType, a_amount, a_finalAmount, a_showerSettings, overrideResBar, false, RARITY::NONE,
                 nullptr);
  }
}

void WorldRegionTownNameHUDUI::GenerateResourceShowerForMissingResources(Vector3 a_startPosition,
                                                                         ResourceShowerSettings* a_showerSettings,
                                                                         ResourceBarPanel* overrideResBar) {
  const PlayerData* player = PlayerData::Current();
  if (!player) return;
  for (const RTYPE type : {RTYPE::GOLD, RTYPE::DUST, RTYPE::TP}) {
    ResourceBarPanel* bar = Screens::Bars() ? Screens::Bars()->GetResourceBar(type) : nullptr;
    if (!bar) continue;
    const int32_t balance = player->Info->GetResourceBalance(type);
    const int32_t shown = bar->CurrentTextValue();
    if (shown < balance) {
      GenerateResourceShower(a_startPosition, type, balance - shown, balance, a_showerSettings, overrideResBar);
    } else if (shown > balance) {
      bar->LockChanges(false);
      bar->UpdateToBeCurrent(true);
    }
  }
  const int32_t missing = m_TownNameplate ? player->Town->XP->Points() - m_TownNameplate->CurrentTextValue() : 0;
  if (missing > 0) GenerateResourceShower(a_startPosition, RTYPE::NONE, missing, -1, a_showerSettings, nullptr, true);
}

void WorldRegionTownNameHUDUI::GenerateEventResourceShower(Vector3 a_startPosition, int32_t a_tid, int32_t a_amount,
                                                           ResourceShowerSettings* a_showerSettings,
                                                           std::function<void()> a_onComplete) {
  const auto* events = UIManager::HasInstance() ? UIManager::Instance()->GetUI<ActiveEventsUI>() : nullptr;
  if (a_amount <= 0 || !events) return;
  ResourceShower* shower = NewShower(GameSettings::Screens().EventCurrencyShowerTID(), a_startPosition);
  if (!shower) return;
  const ResourceBarPanel* bar = events->EventResourceBar();
  shower->Init(bar ? bar->AttractionPoint() : nullptr, a_tid, a_amount, a_showerSettings, std::move(a_onComplete),
               nullptr, nullptr);
}

void WorldRegionTownNameHUDUI::CacheAndPrefillResourceShowerObject(Enums::RTYPE a_resourceType, bool a_isTownXP,
                                                                   Enums::RARITY a_tokenRarity) {
  const int32_t tid = GameSettings::Screens().GetShowerTID(a_resourceType, a_isTownXP, a_tokenRarity);
  if (tid != 0) PrefillHelper::CacheAndPrefill(tid, 1, true);
}

void WorldRegionTownNameHUDUI::CancelAllShowers() {
  const std::vector<Ref<ResourceShower>> showers = std::exchange(m_showers, {});
  for (const Ref<ResourceShower>& shower : std::views::reverse(showers)) {
    if (shower) shower->Clear();
  }
}

void WorldRegionTownNameHUDUI::CancelAllShowersOfType(Enums::RTYPE a_resourceType, ResourceShower* a_exception) {
  if (a_resourceType == Enums::RTYPE::NONE) {
    CancelAllShowers();
    return;
  }
  for (size_t i = m_showers.size(); i-- > 0;) {
    const Ref<ResourceShower> shower = m_showers[i];
    const bool isCancelled = shower && shower.Get() != a_exception && shower->ResourceType() == a_resourceType;
    if (shower && !isCancelled) continue;
    m_showers.erase(m_showers.begin() + static_cast<std::ptrdiff_t>(i));
    if (isCancelled) shower->Clear();
  }
}

bool WorldRegionTownNameHUDUI::HasActiveResourceShowers() const {
  return std::ranges::any_of(m_showers, [](const Ref<ResourceShower>& shower) { return static_cast<bool>(shower); });
}

void WorldRegionTownNameHUDUI::UpdateResourceBarToBeCurrent(Enums::RTYPE a_resType, bool a_lerp) {
  if (a_resType == Enums::RTYPE::DUST && !CanShowDustResourceBar()) return;
  ResourceBarPanel* bar = Screens::Bars() ? Screens::Bars()->GetResourceBar(a_resType) : nullptr;
  if (bar) bar->UpdateToBeCurrent(a_lerp);
}

bool WorldRegionTownNameHUDUI::CanShowDustResourceBar() const {
  const PlayerData* player = PlayerData::Current();
  return player && player->Challenges && player->Challenges->CrystalAccessGranted();
}

}  // namespace qorv
