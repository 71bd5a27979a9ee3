#include "client/world/WorldMap_RegionObject.h"

#include <algorithm>

#include "analytics/events/QorvAnalytics.h"
#include "client/camera/QorvSimCamera.h"
#include "client/combat/TintCurveBehaviour.h"
#include "client/input/InputManager.h"
#include "client/sound/SoundGroup.h"
#include "client/start/LoadTimer.h"
#include "client/world/Map_RegionNameplate.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/scene/SceneObject.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "platform/tasks/Runnable.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/RegionTemplate.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/WorldMapManager.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

QORV_DESCRIBE(WorldMap_RegionObject) {
  QORV_FIELDS(m_regionID, m_regionNode, m_impactNodes, m_touchDownSound, m_clickSound, m_tintCurve);
}
QORV_DESCRIBE(WorldMap_RegionOverride) {}

LogSubSystem& WorldMap_RegionObject::SubSys = LogSubSystem::Create("WorldMap_RegionObject", LogLevel::All);

static constexpr const char* c_selected = "Selected";
static constexpr const char* c_tapped = "RegionTap";

WorldMap_RegionObject::WorldMap_RegionObject()
    : m_requiresPreviousRevionCompleteLT(New<LocalizationText>("RegionMap", "RequiresPreviousRegionComplete")) {}
WorldMap_RegionObject::~WorldMap_RegionObject() = default;

Map_RegionNameplate* WorldMap_RegionObject::NameplateScript() const {
  return m_nameplateScript.Get();
}
SpecificSoundGroup* WorldMap_RegionObject::TouchDownSound() const {
  return m_touchDownSound.Get();
}
SpecificSoundGroup* WorldMap_RegionObject::ClickSound() const {
  return m_clickSound.Get();
}

// --- Region ---

static RegionData* PlayersRegion(int32_t a_regionID) {
  const PlayerInstance* player = Current::Player();
  return player && player->Map ? player->Map->GetRegion(a_regionID) : nullptr;
}
static bool IsOpen(const RegionData& a_region) {
  return a_region.CheckUnlocked(*Current::Game());
}

RegionData* WorldMap_RegionObject::GetMapRegion() const {
  const WorldMapManager::Ids* ids = WorldMapManager::Get().GetRegionTemplates(m_regionID);
  if (!ids) return nullptr;
  RegionData* first = nullptr;
  for (const int32_t id : *ids) {
    RegionData* region = PlayersRegion(id);
    if (!region) continue;
    if (ids->size() == 1 || IsOpen(*region)) return region;
    if (!first) first = region;
  }
  return first;
}

static int32_t NameplateOf(const RegionData* a_region) {
  return a_region && a_region->Template() ? a_region->Template()->m_regionNameplateTID : 0;
}
int32_t WorldMap_RegionObject::NameplateTID() const {
  return m_regionID < 1 ? PVPREGION_PANEL_TID : NameplateOf(PlayersRegion(m_regionID));
}

// --- Nameplate ---

void WorldMap_RegionObject::UpdateRegion() {
  m_update.Stop();
  NameplateInitialized = false;
  RegionData* region = GetMapRegion();
  if (!m_regionNode || (!region && m_regionID != 0)) {
    NameplateInitialized = true;
  } else if (region && !IsOpen(*region)) {
    InstantiateNameplate(region);
  } else {
    m_update = Start(InstantiateNameplateCR(region));
  }
}

Routine WorldMap_RegionObject::InstantiateNameplateCR(Ref<RegionData> a_region) {
  co_await While([this] { return !LoadingScreen::IsHidden() && !m_locked; });
  InstantiateNameplate(a_region.Get());
}

void WorldMap_RegionObject::InstantiateNameplate(RegionData* a_region) {
  if (m_nameplateScript) {
    m_nameplateScript->Owner().SetActive(true);
  } else if (const int32_t id = m_regionID < 1 ? PVPREGION_PANEL_TID : NameplateOf(a_region); id != 0) {
    MainUICanvas* canvas = MainUICanvas::Instance();
    m_nameplateScript = canvas ? canvas->LoadAndInstantiateTIDNotOffset<Map_RegionNameplate>(id) : nullptr;
    if (m_nameplateScript) m_nameplateScript->Owner().MoveFirst();  // behind all screens
  }
  if (m_nameplateScript) {
    m_nameplateScript->Initialize(m_regionNode.Get(), a_region);
    const bool isNew = a_region && !a_region->RegionUnlockViewed();
    if (m_locked || isNew) ShowAsLocked(a_region);
    if (!m_locked && isNew && IsOpen(*a_region)) {
      m_update = Start(UnlockCR());
      return;
    }
  }
  NameplateInitialized = true;
}

Routine WorldMap_RegionObject::UnlockCR() {
  co_await While([] { return !LoadingScreen::IsHidden(); });
  SetRegionLocked(false);
  NameplateInitialized = true;
}

// Also lets taps on the nameplate count as taps on the island.
void WorldMap_RegionObject::ShowAsLocked(RegionData* a_region) {
  if (!m_nameplateScript) return;
  m_nameplateScript->SetLocked(true, a_region);
  m_nameplateScript->del_OnClicked = [self = Ref(this)] {
    if (self) self->OnRegionClicked();
  };
}

void WorldMap_RegionObject::SetRegionLocked(bool a_locked) {
  m_locked = a_locked;
  if (a_locked) {
    ShowAsLocked(GetMapRegion());
    return;
  }
  HighlightRegion();
  RegionData* region = PlayersRegion(m_regionID);
  if (!region) return;
  region->SetRegionUnlockViewed(true);
  PlayRegionUnlock(region);
}
void WorldMap_RegionObject::PlayRegionUnlock(RegionData* a_region) {
  if (m_nameplateScript) m_nameplateScript->Unlock(a_region);
}

void WorldMap_RegionObject::SetNameplateActive(bool a_active) {
  if (!m_nameplateScript) return;
  m_nameplateScript->Owner().SetActive(a_active || NameplateAlwaysOn);
  m_nameplateScript->SetVisible(a_active);
}
void WorldMap_RegionObject::UpdateNameplateWithMeteor(int32_t a_poiID) {
  if (m_nameplateScript) m_nameplateScript->AddMeteor(a_poiID);
}

void WorldMap_RegionObject::HighlightRegion() {
  if (UnlockHighlightDisabled) return;
  if (m_tintCurve) m_tintCurve->SetActiveCurve(c_selected, -1);
  m_highlighted = true;
}

void WorldMap_RegionObject::OnEnabled() {
  SetNameplateActive(true);
}
// The nameplate's callback refers to this object (reference cycle).
void WorldMap_RegionObject::OnDestroyed() {
  if (Map_RegionNameplate* plate = m_nameplateScript.Peek()) plate->del_OnClicked = nullptr;
  m_nameplateScript = nullptr;
}
void WorldMap_RegionObject::OnDisabled() {
  SetNameplateActive(false);
  if (m_tintCurve) m_tintCurve->StopTintCurveByName(c_tapped);  // would start again when the map is opened
  if (!std::exchange(m_highlighted, false)) return;
  if (m_tintCurve) m_tintCurve->StopTintCurveByName(c_selected);
}

// --- Taps ---

static bool IsCovered() {
  return !LoadingScreen::IsHidden() || InputManager::IsPointerOverUI();
}

void WorldMap_RegionObject::PlayRegionTap() {
  m_selected = GetMapRegion();
  if (m_regionID < 0 || (m_regionID > 0 && NameplateOf(m_selected.Get()) < 1) || IsCovered()) return;
  if (m_tintCurve) {
    m_tintCurve->StopTintCurveByName(c_selected);
    m_tintCurve->SetActiveCurve(c_tapped, 1);
  }
  if (m_touchDownSound) m_touchDownSound->Play(this);
}

// Must not run on the island, because the island is hidden while the region is opened.
static Routine OpenRegionCR(Ref<RegionData> a_region) {
  LoadingScreen::Show();
  co_await Through(LoadingScreen::WaitUntilShownCR());
  WorldMapClientManager* map = WorldMapClientManager::Instance();
  if (!map) co_return;
  const RoutineHandle opening = map->SetupRegionMap(a_region, nullptr);
  co_await Done(opening);
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomInToCurrentLocation();
  LoadTimer::EndTimingLoadingEvent(LoadEvent::RegionMap);
  LoadingScreen::Hide();
}

void WorldMap_RegionObject::OnRegionClicked() {
  if (m_regionID < 0 || IsCovered()) return;
  if (m_regionID == 0) {
    if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->PvPButtonClicked();
    return;
  }
  m_selected = GetMapRegion();
  const bool isOpen = m_selected && IsOpen(*m_selected);
  if (!isOpen || m_selected->Template()->m_regionPrefabTID < 1) {
    HUDFloatyTxt::EmitFloatyTextFromObject(
        isOpen ? New<LocalizationText>("RegionMap", "NoWayThere") : m_requiresPreviousRevionCompleteLT,
        m_nameplateScript ? &m_nameplateScript->Owner() : nullptr, {}, 2, HUDFloatyTxt::MsgType::GENERIC_LIMITER);
    return;
  }
  if (m_clickSound) m_clickSound->Play(this);
  QorvAnalytics::WorldMapExit("Region" + std::to_string(m_regionID));
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomInFromCurrentLocation();
  LoadTimer::BeginTimingLoadEvent(LoadEvent::RegionMap);
  Runnable::Run(OpenRegionCR(m_selected), "OpenRegionCR");
}

// --- Impact positions of meteors ---

SceneObject* WorldMap_RegionObject::GetImpactNode() {
  const auto count = static_cast<int32_t>(m_impactNodes.size());
  if (count == 0) return nullptr;
  RandomManager& random = *Current::Game()->Random;
  int32_t chosen = random.NextInt(0, count);
  while (count > 1 && HasMoreImpactNodes() && m_usedImpactNodes.contains(chosen)) chosen = random.NextInt(0, count);
  m_usedImpactNodes.insert(chosen);
  return m_impactNodes[static_cast<size_t>(chosen)].Get();
}

// --- WorldMap_RegionOverride ---

WorldMap_RegionOverride::WorldMap_RegionOverride() = default;
WorldMap_RegionOverride::~WorldMap_RegionOverride() = default;

void WorldMap_RegionOverride::OverrideRegionObject(Ref<WorldMap_RegionObject> a_object, Ref<LocalizationText> a_text) {
  m_floatyText = std::move(a_text);
  m_overridedRegion = std::move(a_object);
  m_nameplateScript = m_overridedRegion->m_nameplateScript;
  m_regionID = m_overridedRegion->m_regionID;
  m_touchDownSound = m_overridedRegion->m_touchDownSound;
  m_clickSound = m_overridedRegion->m_clickSound;
  if (m_nameplateScript) {
    m_nameplateScript->del_OnClicked = [self = Ref(this)] {
      if (self) self->OnRegionClicked();
    };
  }
  // Remove the nameplate temporarily, because disabling the region would hide it.
  m_overridedRegion->m_nameplateScript = nullptr;
  m_overridedRegion->SetEnabled(false);
  m_overridedRegion->m_nameplateScript = m_nameplateScript;
}

void WorldMap_RegionOverride::OnRegionClicked() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  const SceneObject* node = m_overridedRegion ? m_overridedRegion->m_regionNode.Get() : nullptr;
  if (!m_floatyText || !m_floatyText->Key() || !canvas || !node) return;
  HUDFloatyTxt::EmitFloatyText(m_floatyText, canvas->WorldToCanvas(node->Position()), 2,
                               HUDFloatyTxt::MsgType::GENERIC_LIMITER);
}

void WorldMap_RegionOverride::Revert() {
  if (m_overridedRegion) {
    m_overridedRegion->SetEnabled(true);
    if (m_nameplateScript) {
      m_nameplateScript->del_OnClicked = [region = m_overridedRegion] {
        if (region) region->OnRegionClicked();
      };
    }
    const WorldMapClientManager* map = WorldMapClientManager::Instance();
    if (!map || map->WorldMapState() != WORLDMAP_STATE::OPEN_WORLD) m_overridedRegion->SetNameplateActive(false);
  }
  m_nameplateScript = nullptr;
}

void WorldMap_RegionOverride::OnDisabled() {
  WorldMap_RegionObject::OnDisabled();
  if (!m_nameplateScript) return;
  m_nameplateScript->Owner().SetActive((m_overridedRegion && m_overridedRegion->NameplateAlwaysOn) ||
                                       NameplateAlwaysOn);
}

}  // namespace qorv
