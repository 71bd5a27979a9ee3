// Measures the arsenal of a player with 200 units: rebuilding its library and dragging a card. Also measures dragging a
// unit onto the battlefield.
#include <benchmark/benchmark.h>

#include "client/start/ClientConstants.h"
#include "driver/screens/ScreenGame.h"
#include "engine/content/Content.h"
#include "engine/frame/FrameLoop.h"
#include "engine/screen/Display.h"
#include "engine/screen/Input.h"
#include "engine/screen/ScreenRect.h"
#include "engine/view/RayBox.h"
#include "foundation/types/TypeInfo.h"
#include "server/battle/TownDefinition.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/POIData.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/flow/QorvUICentralizer.h"

namespace qorv {
namespace {

void Frames(int a_count) {
  for (int i = 0; i < a_count; ++i) FrameLoop::Step(1 / 30.0f);
}

// Keeps the game and its open arsenal together for one benchmark. The destructor body runs before
// the members are destroyed, so the screen is removed while the game still exists.
struct FullArsenal {
  ScreenGame game{"content", "Trained"};
  Ref<ArsenalUI> screen;

  FullArsenal() {
    // The kinds alternate: 2 + i % 2 * 2 is 2 for even and 4 for odd i. The units are added before
    // the screen opens, so its first library already contains them.
    for (int i = 0; i < 200; ++i) game.Player().Town->AllCitizens.push_back(New<CitizenData>(2 + i % 2 * 2, 1));
    screen = ArsenalUI::OpenArsenalUI(true);
    // 150 frames are five seconds of game time, which keeps the opening of the screen out of the
    // measurement.
    Frames(150);
  }
  ~FullArsenal() { DestroyNow(&screen->Owner()); }
};

Vector2 MiddleOf(const SceneObject& a_object) {
  const auto corners = a_object.Rect()->Corners();
  // Corners 0 and 2 lie opposite each other, so their mean is the centre: (10, 20) and (110, 60)
  // give (60, 40).
  return ((corners[0] + corners[2]) * 0.5f).XY();
}

// Drags a finger diagonally away from a point and back in 60 frames. `a_first` is the vertical distance of the first
// move.
void Drag60(benchmark::State& a_state, Vector2 a_from, float a_first) {
  // The press and the first move get a frame each before the timed loop, so that the loop measures
  // a drag that is already under way.
  Input::FingerDown(1, a_from);
  Frames(1);
  Input::FingerMove(1, a_from + Vector2(0, a_first));
  Frames(1);
  for (auto _ : a_state) {
    for (int i = 0; i < 60; ++i) {
      // The distance grows from 0 to 180 at i = 30 and shrinks to 6 at i = 59. The next pass
      // begins at 0 again, so the finger does not jump between passes.
      const float way = static_cast<float>(i < 30 ? i : 60 - i) * 6;
      Input::FingerMove(1, a_from + Vector2(way, a_first + way));
      Frames(1);
    }
  }
  // Releases the finger where it went down and gives the game a frame to handle it, so no drag is
  // left open when the caller destroys its screens.
  Input::FingerUp(1, a_from);
  Frames(1);
}

void RefreshLibraryOf200Cards(benchmark::State& a_state) {
  const FullArsenal arsenal;
  // No frame is stepped here, so work that the refresh leaves to the next frame is not counted.
  for (auto _ : a_state) arsenal.screen->RefreshLibrary(false);
}
BENCHMARK(RefreshLibraryOf200Cards)->Unit(benchmark::kMillisecond);

void DragCardFor60Frames(benchmark::State& a_state) {
  const FullArsenal arsenal;
  // Takes the third entry, so the library must have at least three.
  Drag60(a_state, MiddleOf(arsenal.screen->TokenEntries()[2]->Owner()), -40);
}
BENCHMARK(DragCardFor60Frames)->Unit(benchmark::kMillisecond);

// Sets up a fight by hand, with a camera, a ground, the combat HUD and a town, starts the attack
// and then drags the first squad entry.
void DragUnitFor60Frames(benchmark::State& a_state) {
  ScreenGame game("content", "Trained");
  const Ref<SceneObject> eye = SceneObject::Clone(*Content::Load<SceneObject>("Game/GameCamera"));
  SceneObject* ground = SceneObject::New("Ground");
  ground->SetTag(std::string(ClientConstants::TAG_TOWN));
  ground->SetLayer(ClientConstants::LAYERMASK_TOWN);
  // A flat box, 2000 wide and deep, that carries the tag and layer of the town, so that there is
  // something to hit below the finger wherever it moves.
  ground->Add<RayBox>()->SetSize({2000, 2, 2000});
  auto* flow = SceneObject::New("Flow")->Add<QorvUICentralizer>();
  CombatHUDUI* hud = game.Open("CombatHUDUI").Get<CombatHUDUI>();
  // Sets the field by its name through the type description. The compiler does not check this
  // text, so it has to change together with the field.
  QorvUICentralizer::StaticType().FindField("m_combatHUD")->Set(flow, Value(Ref(hud)));
  const TownDefinition hamlet = TownDefinition::Load("content", "Hamlet");
  TownInstance::LoadNewTown(game.Game(), POIData::MakeTownData(&hamlet.Layout(), &game.Game(), true));
  Location place;
  place.Type = Location::LOCATIONTYPE::TUTORIAL;
  place.InitialGoo = 1;
  // Each pass of Drag60 advances the game by two seconds. The long combat time leaves room for
  // many passes.
  place.InitialCombatTime = 10000;
  game.Game().Combat->SetLocation(place);
  flow->InitEnergyBar();
  flow->CombatSelected(place);
  Frames(30);
  hud->ClickedOnAttackButton();
  // The entries of the squad panel are read right after this, so the attack gets five seconds of
  // game time to begin.
  Frames(150);
  Drag60(a_state, MiddleOf(hud->GetBattleSquadPanel()->Entries()[0]->Owner()), 200);
  // These objects were created outside the HUD's own flow and are destroyed by hand, while the
  // game, a local of this function, still exists.
  for (SceneObject* object : {&hud->Owner(), &flow->Owner(), ground, eye.Get()}) DestroyNow(object);
}
BENCHMARK(DragUnitFor60Frames)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
