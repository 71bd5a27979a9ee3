#include "tools/show_tree/CinematicPreview.h"

#include <filesystem>

#include "cinematics/timelines/ActionTimeline.h"
#include "client/town/TownClientManager.h"
#include "driver/screens/ScreenGame.h"
#include "engine/content/Content.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/Light.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/ports/CinematicPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/world/POIData.h"
#include "simulation/world/POITemplate.h"
#include "ui/combat/CinematicDialogWindow.h"
#include "ui/flow/QorvUICentralizer.h"

namespace qorv {

std::optional<std::string> CinematicPreview::AddressOf(std::string a_name, const std::string& a_content) {
  const std::filesystem::path name(a_name);
  const std::string address = "Cinematics/" + name.stem().string();
  const bool isThere = std::filesystem::exists(a_content + "/resources/" + address + ".data");
  return isThere && name.extension() != ".tree" ? std::optional(address) : std::nullopt;
}

static bool WaitForTown() {
  constexpr int c_mostFrames = 600;
  for (int frame = 0; frame < c_mostFrames; ++frame) {
    FrameLoop::Step(1.0f / 30);
    if (!TownClientManager::Get().IsLoadingTown()) return true;
  }
  return false;
}

bool CinematicPreview::Load(const ScreenGame& a_game, const std::string& a_address) {
  const auto set = Content::Load<ActionTimelineSet>(a_address);
  if (!set) return false;
  m_id = set->TID();
  if (!TownClientManager::HasInstance()) {
    SceneObject::Clone(*Content::Load<SceneObject>("Game/GameCamera"));
    SceneObject* sun = SceneObject::New("Sun");  // as in MainMenu.scene
    sun->SetLocalAngles({43, 214, 0});
    sun->Add<Light>()->color = Color(1, 0.89f, 0.66f);
    Exchange::Start();
    SceneObject::New("Flow")->Add<QorvUICentralizer>();
    SceneObject::Clone(*Content::Load<SceneObject>("Game/Town"));
    if (!WaitForTown()) return false;
  }
  for (const std::string& address : a_game.Addresses()) {
    if (!address.starts_with("resources/POIs/") && !address.starts_with("POIs/")) continue;
    const auto point = Content::Load<POITemplate>(address.substr(address.find("POIs/")));
    const Ref<POIData> data = point ? point->POIData() : nullptr;
    if (!data) continue;
    const bool isNamed =
        data->m_introCinematic == m_id || data->m_outroVictoryCinematic == m_id || data->m_outroDefeatCinematic == m_id;
    if (isNamed || !m_point) m_point = data;
    if (isNamed) break;
  }
  if (!m_point) return false;
  if (m_point->LayoutData) m_point->LayoutData->PostLoad();
  GameInstance& game = a_game.Game();
  TownClientManager::Instance()->SetTownMode(TownMode::SupplyRun);
  TownInstance::LoadNewTown(game, POIData::MakeTownData(m_point.Get(), &game, true));
  if (!WaitForTown()) return false;
  m_town = game.CurrentTown;
  CinematicStage::CinematicCompleteEvent.Add(nullptr, [this](CinematicResponse) {
    m_isPlaying = false;
    CinematicPort::Get().DestroyHud();
  });
  return true;
}

void CinematicPreview::Play() {
  CinematicPort& port = CinematicPort::Get();
  if (m_stage) m_stage->DestroyStage();
  m_stage = port.CreateStage(m_point->m_cinematicStageID);
  if (!m_stage) return;
  const bool isVictory = m_point->m_outroVictoryCinematic == m_id;
  const float collapse = isVictory ? port.FirstCameraShot(m_id).value_or(-1) : -1;
  for (const Ref<BuildingInstance>& building : m_town->Buildings()) building->View().EnterCinematicMode(collapse);
  m_stage->Initialize(m_id, m_point->m_cinematicActors);
  m_isPlaying = true;
  m_stage->Play();
  port.ShowHud();
}

void CinematicPreview::CloseSpeech() {
  if (CinematicDialogWindow* dialog = CinematicDialogWindow::Current()) dialog->OnContinueButton();
}

}  // namespace qorv
