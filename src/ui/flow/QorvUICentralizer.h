// Leads the player from one screen to the next: from the bar at the start of the game over scouting and fights to the
// summary, and back to the town, the map or the event. It lives in the game scene for the whole run, and is made of its
// parts, each of which has a file and a state of its own. Who needs one of them finds it through Screens, and does not
// include this header; the simulation reaches them through BattleScreens and GameScreens.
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

  ResourceHUD* ResourceBars() const;  // may be none
  void ShowHUD();
  void ResetUI();
  void OnDeviceBanned();

  bool DestroyGameObjectOnQuit() const override { return false; }
  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  // Set in the content.
  Ref<ResourceHUD> m_resourceBars;
  Ref<SceneObject> m_csrButton;
};

}  // namespace qorv
