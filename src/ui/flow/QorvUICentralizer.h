// Controls the sequence of screens: the startup, scouting, the fight, its summary, and the return to the town, the map
// or the event. It exists in the game scene for the whole session. Its base classes are its parts, each with its own
// file and state. Use Screens to access a single part without including this header. The simulation calls it through
// BattleScreens and GameScreens.
#pragma once

#include "platform/instances/Singleton.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/flow/CommonLooks.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/FightSummary.h"
#include "ui/flow/GuildGifts.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/flow/PowerButtons.h"
#include "ui/flow/ScoutingPhase.h"
#include "ui/flow/StartProgress.h"
#include "ui/flow/WonCrates.h"

namespace qorv {

class LogSubSystem;
class ResourceHUD;

class QorvUICentralizer final : public MonoSingleton<QorvUICentralizer>,
                                public StartProgress,
                                public FightScreens,
                                public PowerButtons,
                                public ScoutingPhase,
                                public BuildingPanels,
                                public InspectionScreens,
                                public FightSummary,
                                public WonCrates,
                                public GuildGifts,
                                public CommonLooks {
  QORV_TYPE(QorvUICentralizer, MonoSingleton<QorvUICentralizer>)
 public:
  using CombatMode = qorv::CombatMode;

  static constexpr int32_t PVP_TIME = 120;
  static LogSubSystem& SubSys;

  QorvUICentralizer();
  ~QorvUICentralizer() override;

  ResourceHUD* ResourceBars() const;  // may be null
  void ShowHUD();
  void ResetUI();
  void OnDeviceBanned();

  bool DestroyGameObjectOnQuit() const override { return false; }
  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  // Set by the .scene file.
  Ref<ResourceHUD> m_resourceBars;
  Ref<SceneObject> m_csrButton;
};

}  // namespace qorv
