#include "driver/screens/ScreenGame.h"

#include <algorithm>

#include "assets/AssetFactory.h"
#include "client/input/InputManager.h"
#include "client/start/QorvSimClient.h"
#include "driver/screens/ScreenChecks.h"
#include "engine/content/Content.h"
#include "engine/content/ContentFolder.h"
#include "engine/content/TemplateObject.h"
#include "engine/frame/FrameLoop.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/TypeInfo.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "server/battle/Battle.h"
#include "server/battle/PlayerRecord.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "storage/LocalData.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/UIManager.h"

namespace qorv {

namespace {

constexpr float c_step = 1.0f / 30;

// Sets the client's settings. The content has one record for each settings class.
void FillSettings(QorvSimClient& a_client, const std::vector<std::string>& a_addresses) {
  for (const FieldInfo* field : QorvSimClient::StaticType().AllFields()) {
    if (field->Stored().Kind() != TypeKind::Reference || field->IsComputed()) continue;
    const TypeInfo& type = field->Type();
    if (!type.IsClass() || !type.Is(EngineObject::StaticType()) || type.Is(Component::StaticType())) continue;
    for (const std::string& address : a_addresses) {
      if (!address.starts_with("Settings/")) continue;
      if (const Ref<EngineObject> record = Content::Load(type, address)) field->Set(&a_client, Value(record));
    }
    // LocSettings needs no record: its constructor sets all texts.
    const bool isTexts = &type == &LocSettings::StaticType();
    if (isTexts && !a_client.LocSettings()) field->Set(&a_client, Value(New<LocSettings>()));
  }
}

}  // namespace

ScreenGame::ScreenGame(const std::string& a_content, const std::string& a_player) {
  const ContentFolder folder(a_content);
  for (const auto& [path, place] : folder.Files()) m_addresses.push_back(path.substr(0, path.rfind('.')));
  if (a_player.empty()) {
    Content::SetFolder(a_content);
  } else {
    Battle::StartManagers(a_content);
  }
  AssetFactory::Instance();  // loads the texts of the current language
  m_canvas = SceneObject::Clone(*Content::Load<SceneObject>("UI/Base/MainUICanvas"))->Get<MainUICanvas>();
  MakeClient();
  if (!a_player.empty()) MakePlayer(a_content, a_player);
  FrameLoop::Step(c_step);
}

ScreenGame::~ScreenGame() = default;

void ScreenGame::MakeClient() {
  SceneObject* root = SceneObject::New("Client");
  root->SetActive(false);
  m_client = root->Add<QorvSimClient>();
  m_client->GameInitialized = true;  // prevents the start of the game
  FillSettings(*m_client, m_addresses);
  m_input = SceneObject::Clone(*Content::Load<SceneObject>("Game/Input"), root)->Get<InputManager>();
  root->SetActive(true);
  UIManager::Instance();  // must exist before screens that open themselves
  // Without a player, all tutorials count as completed.
  TutorialManager& tutorials = *SceneObject::New("Tutorials")->Add<TutorialManager>();
  tutorials.Initialize({1, 103, 104, 1000});
  const Ref<SceneObject> screens = m_canvas->OffsetTransform()->Owner().Parent();
  tutorials.Type().FindField("m_tutorialTransform")->Set(&tutorials, Value(screens));
}

// Creates the player's state as it is after the start of the game.
void ScreenGame::MakePlayer(const std::string& a_content, const std::string& a_player) {
  const Ref<PlayerData> data = ReadPlayer(a_content, a_player);
  m_client->PlayerDataContainer = data;
  m_client->LocalDataContainer = New<LocalData>();
  GameInstance& game = Game();
  game.Player = New<PlayerInstance>(data, &game, "");
  game.PlayerTown = game.CurrentTown = game.Player->Town;
  game.Player->PostConstructInit();
}

GameInstance& ScreenGame::Game() const {
  return *Current::Game();
}
PlayerData& ScreenGame::Player() const {
  return *m_client->PlayerDataContainer;
}
QorvSimClient& ScreenGame::Client() const {
  return *m_client;
}
InputManager& ScreenGame::Input() const {
  return *m_input;
}
MainUICanvas& ScreenGame::Canvas() const {
  return *m_canvas;
}

std::string ScreenGame::AddressOf(const std::string& a_name) const {
  const auto found = std::ranges::find_if(m_addresses, [&](const std::string& a_address) {
    return a_address.starts_with("UI/") && a_address.ends_with("/" + a_name);
  });
  return found == m_addresses.end() ? a_name : *found;
}

SeenScreen ScreenGame::Open(const std::string& a_name) {
  const Ref<SceneObject> tree = Content::Load<SceneObject>(AddressOf(a_name));
  if (!tree) return SeenScreen(nullptr);
  const int32_t id = TemplateID::IdOf(tree->Get<TemplateID>());
  if (id == 0 || !tree->Get<UIPrefab>()) return Open(*tree);
  UIPrefab* opened = UIManager::Get().OpenUI(id);
  return SeenScreen(opened ? &opened->Owner() : nullptr);
}

SeenScreen ScreenGame::Open(const SceneObject& a_tree) {
  // Trees with a UIPrefab choose their parent themselves.
  SceneObject* place = a_tree.Get<UIPrefab>() ? nullptr : &m_canvas->OffsetTransform()->Owner();
  SceneObject* made = SceneObject::Clone(a_tree, place);
  made->SetActive(true);
  return SeenScreen(made);
}

bool ScreenGame::Settle(float a_longest) {
  // Longer than the pause between two rewards, shorter than a step of a countdown.
  constexpr int c_quietFrames = 10;
  int quiet = 0;
  uint64_t before = 0;
  for (float passed = 0; passed < a_longest; passed += c_step) {
    const Ref<Operation> loads =
        Content::LoadLater<EngineObject>("");  // completes after all loads that are already queued
    FrameLoop::Step(c_step);
    const uint64_t now = ScreenChecksum();
    quiet = now == before && loads->Done() && !IsAnimationPlaying() ? quiet + 1 : 0;
    before = now;
    if (quiet == c_quietFrames) return true;
  }
  return false;
}

}  // namespace qorv
