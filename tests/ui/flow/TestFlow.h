// Creates a QorvUICentralizer in its own scene, together with a player and a fight. Screens are plain objects with only
// the requested component.
//
//   TestFlow test;
//   test.AddScreen<RegionCompletedUI>("m_regionCompletedUITID");
//   test.flow->CloseWonLostDisplays(false, CombatMode::SUPPLYRUN);
#pragma once

#include <optional>

#include "assets/AssetCacher.h"
#include "client/start/QorvSimClient.h"
#include "driver/TestClock.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/TypeInfo.h"
#include "simulation/game/GameDataContainer.h"
#include "tests/simulation/combat/TestPlayer.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/flow/QorvUICentralizer.h"

namespace qorv {

struct TestFlow {
  struct Fight : TestPlayer {
    GameDataContainer* GameData() const override { return gameData.Get(); }
    const LocSettings* Texts() const override;  // the client's
    Ref<GameDataContainer> gameData = New<GameDataContainer>();
  };

  TestClock clock;
  Fight fight;
  Ref<QorvUISettings> screens = New<QorvUISettings>();
  QorvSimClient* client = nullptr;
  QorvUICentralizer* flow = nullptr;

  TestFlow();

  CombatManager& Combat() const { return *fight.game->Combat; }

  // Sets a field that is otherwise set by a .tree or .data file.
  template <class V>
  static void Set(Object& a_object, const char* a_field, const V& a_value) {
    const FieldInfo* field = a_object.Type().FindField(a_field);
    ASSERT_TRUE(field) << a_field;
    field->Set(&a_object, Value(a_value));
  }
  // Registers a template with a component T, and sets the template id a_setting of the settings to it.
  template <class T>
  void AddScreen(const char* a_setting) {
    const Ref<SceneObject> screen = SceneObject::NewTemplate(a_setting);
    screen->MakeRect();
    screen->Add<T>();
    AddTemplate(screen, a_setting);
  }
  template <class T>
  static T* Shown() {
    return MainUICanvas::Instance()->Owner().GetInChildren<T>();
  }

 private:
  void AddTemplate(const Ref<SceneObject>& a_screen, const char* a_setting);
  int32_t m_lastTID = 9000;
  std::optional<ClientPort::Installation> m_game;
};

}  // namespace qorv
