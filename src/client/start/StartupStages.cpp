// The stages that load game data, and the dependencies of all stages.
#include "client/start/StartupStages.h"

#include "client/start/CreateQorvGameManagers.h"
#include "client/start/IdentityStages.h"
#include "client/start/QorvSimClient.h"
#include "client/start/UpdateStep.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/land/EnvironmentInstance.h"
#include "simulation/town/land/EnvironmentManager.h"
#include "simulation/town/land/EnvironmentTemplate.h"
#include "ui/base/UIManager.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/flow/StartProgress.h"

namespace qorv {
namespace {

using Step = UpdateStep;
using FlowStage = StageFlowMachine::FlowStage;

void Report(Step a_step, int32_t a_progress, int32_t a_steps) {
  StartProgress::OnStageStepComplete(a_step, a_progress, a_steps);
}

class GameInitStageLoadManifests final : public FlowStage {
  QORV_TYPE(GameInitStageLoadManifests, FlowStage)
 protected:
  Routine ProcessingRoutine() override {
    const auto onProgress = [](int32_t, EngineObject*, int32_t a_itemNum, int32_t a_itemCount) {
      Report(Step::LoadingManifests, a_itemNum, a_itemCount);
    };
    co_await Through(CreateQorvGameManagers::CreateManagersAsync(onProgress));
    MarkComplete();
    Report(Step::LoadingManifests, 1, 1);
  }
};

class EnvironmentPreloadStage final : public FlowStage {
  QORV_TYPE(EnvironmentPreloadStage, FlowStage)
 public:
  Ref<EnvironmentInstance> DefaultEnv;  // null after loading, and if there is no template

 protected:
  Routine ProcessingRoutine() override {
    Report(Step::LoadingEnvironmentPrep, 1, 3);
    co_await While([] { return !EnvironmentManager::Instance(); });
    Report(Step::LoadingEnvironmentPrep, 2, 3);
    const Ref<EnvironmentTemplate> kind(EnvironmentManager::Get().FindEnvironmentTemplate(Enums::ENVITYPE::FOREST));
    if (kind) {
      DefaultEnv = New<EnvironmentInstance>(Enums::ENVITYPE::FOREST, kind, false);
      DefaultEnv->CacheAssetsAsync();
    }
    MarkComplete();
    Report(Step::LoadingEnvironmentPrep, 3, 3);
  }
};

class EnvironmentPreloadCompleteStage final : public FlowStage {
  QORV_TYPE(EnvironmentPreloadCompleteStage, FlowStage)
 public:
  explicit EnvironmentPreloadCompleteStage(Ref<EnvironmentPreloadStage> a_preload) : m_preload(std::move(a_preload)) {}

 protected:
  Routine ProcessingRoutine() override {
    Report(Step::LoadingEnvironment, 1, 3);
    if (m_preload->DefaultEnv) {
      Report(Step::LoadingEnvironment, 2, 3);
      co_await While([this] { return !m_preload->DefaultEnv->IsLoaded(); });
      m_preload->DefaultEnv = nullptr;
    }
    MarkComplete();
    Report(Step::LoadingEnvironment, 3, 3);
  }

 private:
  Ref<EnvironmentPreloadStage> m_preload;
};

// For new players, shows a loading screen until the first tutorial starts.
class GameInitStageLoadComplete final : public FlowStage {
  QORV_TYPE(GameInitStageLoadComplete, FlowStage)
 protected:
  Routine ProcessingRoutine() override {
    const PlayerData* player = QorvSimClient::Get().PlayerDataContainer.Get();
    const ChallengeData* challenges = player ? player->Challenges.Get() : nullptr;
    bool isNew = true;
    for (const int32_t id : {1001, 1020, 1040, 1}) isNew &= !(challenges && challenges->HasCompletedTutorial(id));
    if (isNew) {
      UIManager::Instance();
      LoadingScreen::Show();
      co_await Through(LoadingScreen::WaitUntilShownCR());
      StartProgress::Clear(false);
    }
    MarkComplete();
  }
};

QORV_DESCRIBE(GameInitStageLoadManifests) {}
QORV_DESCRIBE(EnvironmentPreloadStage) {}
QORV_DESCRIBE(EnvironmentPreloadCompleteStage) {}
QORV_DESCRIBE(GameInitStageLoadComplete) {}

}  // namespace

StageFlowMachine::Stages StartupStages::Make() {
  const auto manifests = New<GameInitStageLoadManifests>();
  const auto environment = New<EnvironmentPreloadStage>();
  const auto environmentDone = New<EnvironmentPreloadCompleteStage>(environment);
  const auto login = New<LoginAuthenticationStage>();
  const auto localData = New<GameInitStageLoadLocalData>();
  const auto prompt = New<GameInitStageFacebookLoginPrompt>();
  const auto playerData = New<GameInitStageLoadPlayerData>();
  const auto decode = New<GameInitStageDecodePlayerData>();
  const auto complete = New<GameInitStageLoadComplete>();
  environmentDone->AddDependency(environment.Get());
  localData->AddDependency(login.Get());
  prompt->AddDependency(localData.Get());
  playerData->AddDependency(prompt.Get());
  decode->SetDependencies({manifests, playerData});
  complete->AddDependency(decode.Get());
  return {manifests, environment, environmentDone, login, localData, prompt, playerData, decode, complete};
}

}  // namespace qorv
