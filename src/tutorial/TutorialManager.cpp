#include "tutorial/TutorialManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>

#include "analytics/attribution/AppsFlyerMarketing.h"
#include "analytics/events/QorvAnalytics.h"
#include "client/ports/TownScreensPort.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/routines/Routine.h"
#include "engine/screen/Button.h"
#include "foundation/Busy.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/PlayerActions.h"
#include "platform/tasks/Runnable.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/AnalyticsData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/TutorialPort.h"
#include "tutorial/TutorialSequence.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/tutorial/TutorialMissionPanel.h"

namespace qorv {

QORV_DESCRIBE(TutorialManager) {
  QORV_FIELDS(m_tutorialTransform, m_finalInitialTutorialID, m_startTutorials, m_alwaysOnButtons, m_audioFadeTime,
              m_progressBarTID, m_missionPanelTID);
}

class TutorialManager::Port final : public TutorialPort {
 public:
  int32_t FinalInitialTutorialID() const override {
    return HasInstance() ? Instance()->FinalInitialTutorialID() : TutorialPort::FinalInitialTutorialID();
  }
};

static Ref<TutorialManager> s_instance;

TutorialManager::TutorialManager() = default;
TutorialManager::~TutorialManager() = default;

TutorialManager* TutorialManager::Instance() {
  return s_instance.Get();
}

void TutorialManager::OnCreated() {
  static Port s_port;
  static const TutorialPort::Installation s_installed(s_port);
  s_instance = this;
}

void TutorialManager::OnDestroyed() {
  if (s_instance.Peek() == this) s_instance = nullptr;
  StopAll();
  EndActive();
  for (const Ref<TutorialSequence>& waiting : std::exchange(m_queuedTutorials, {})) {
    if (waiting) waiting->Reset();
  }
}

void TutorialManager::OnFrame() {
  const PlayerData* player = TownClientManager::PlayerLoaded ? PlayerData::Current() : nullptr;
  if (player && player->Analytics) player->Analytics->m_tutorialTime += Clock::Step();
  m_hasStartedTutorial |= m_activeTutorial != nullptr;
  if (!m_hasStartedTutorial) HideOverdueLoadingScreen();
}

// Hides the loading screen if no tutorial has started after 20 seconds. For new players, this is normally done by the
// first tutorial.
void TutorialManager::HideOverdueLoadingScreen() {
  constexpr float c_patience = 20;
  const QorvSimClient* client = QorvSimClient::Instance();
  const bool waits =
      client && client->GameInitialized && LoadingScreen::IsShown() && !HasCompletedFinalInitialTutorial();
  m_loadingScreenSeconds = waits ? m_loadingScreenSeconds + Clock::Step() : 0;
  if (m_loadingScreenSeconds < c_patience) return;

  std::string idle;
  for (size_t i = 0; i < m_startTutorials.size(); ++i) {
    const Ref<TutorialSequence>& first = m_startTutorials[i];
    if (first && IsTutorialComplete(first->ID())) continue;
    idle += fmt::format(" [{}] {}", i, first ? std::to_string(first->ID()) : "is missing");
  }
  static LogSubSystem& SubSys = LogSubSystem::Create("Tutorials", LogLevel::All);
  log::Final(SubSys.Error() + "No tutorial of m_startTutorials has started:" + idle);
  m_isGivenUp = true;
  LoadingScreen::Hide();
}

// --- Completed tutorials ---

std::vector<int32_t>& TutorialManager::Completed() {
  return m_record ? m_record->m_completedTutorials : m_completedTutorials;
}
const std::vector<int32_t>& TutorialManager::CompletedTutorials() const {
  return const_cast<TutorialManager*>(this)->Completed();
}
bool TutorialManager::IsTutorialComplete(int32_t a_tutorialID) const {
  return std::ranges::count(CompletedTutorials(), a_tutorialID) > 0 ||
         (m_isGivenUp && a_tutorialID == m_finalInitialTutorialID);
}
TutorialSequence* TutorialManager::ActiveTutorial() {
  return HasInstance() ? Instance()->m_activeTutorial.Get() : nullptr;
}
bool TutorialManager::IsTutorialActive(int32_t a_tutorialID) const {
  return m_activeTutorial && m_activeTutorial->ID() == a_tutorialID;
}

void TutorialManager::MarkTutorialComplete(int32_t a_id) {
  if (IsTutorialComplete(a_id)) return;
  const PlayerData* player = PlayerData::Current();
  ChallengeData* record = player ? player->Challenges.Get() : nullptr;
  Completed().push_back(a_id);
  if (record && !record->HasCompletedTutorial(a_id)) record->m_completedTutorials.push_back(a_id);

  const int32_t sequence = m_activeTutorial ? m_activeTutorial->ID() : a_id;
  const float duration = player && player->Analytics ? player->Analytics->m_tutorialTime : 0;
  QorvAnalytics::TutorialPhaseComplete(a_id, sequence, static_cast<int32_t>(duration));
  const QVClientMarketing* marketing = QVClientMarketing::Instance();
  if (auto* attribution = marketing ? marketing->GetMarketingObject<AppsFlyerMarketing>() : nullptr) {
    attribution->PostRichEvent("af_tutorial_completion", {{"af_content_id", std::to_string(sequence)}});
  }

  for (size_t i = m_queuedTutorials.size(); i-- > 0;) {
    const Ref<TutorialSequence> waiting = m_queuedTutorials[i];
    if (!waiting || waiting->ID() != a_id) continue;
    waiting->Reset();
    m_queuedTutorials.erase(m_queuedTutorials.begin() + static_cast<ptrdiff_t>(i));
  }
  // Queue the tutorials that waited for this one, starting with the one that was added last.
  for (size_t i = m_futureTutorials.size(); i-- > 0;) {
    const Ref<TutorialSequence> next = m_futureTutorials[i];
    if (!next || next->Predecessor() != a_id) continue;
    m_queuedTutorials.push_back(next);
    m_futureTutorials.erase(m_futureTutorials.begin() + static_cast<ptrdiff_t>(i));
  }

  const auto action = New<MarkTutorialCompleteAction>();
  action->m_id = a_id;
  ServerActionManager::SendAction(action);
  // Send the actions immediately, so that no progress is lost if the player quits the game now.
  if (a_id == FinalInitialTutorialID()) ServerActionManager::PushActionsToVTSImmediately();

  TellMissions({New<MissionTutorialCompleteData>(a_id)}, ToldTo::Both);
  TutorialPort::OnTutorialMarkedComplete.Raise(a_id);
}

// --- Queue ---

void TutorialManager::Initialize(Ref<ChallengeData> a_record) {
  m_record = std::move(a_record);
  QueueStartTutorials();
}
void TutorialManager::Initialize(std::vector<int32_t> a_completedTutorials) {
  m_record = nullptr;
  m_completedTutorials = std::move(a_completedTutorials);
  QueueStartTutorials();
}

void TutorialManager::QueueStartTutorials() {
  for (const Ref<TutorialSequence>& waiting : std::exchange(m_queuedTutorials, {})) {
    if (waiting) waiting->Reset();
  }
  for (const Ref<TutorialSequence>& first : m_startTutorials) {
    if (first && !IsTutorialComplete(first->ID())) QueueTutorial(first);
  }
  Initialized = !m_updateTutorials;
}

bool TutorialManager::IsWaiting(const Ref<TutorialSequence>& a_tutorial) const {
  return std::ranges::count(m_queuedTutorials, a_tutorial) + std::ranges::count(m_futureTutorials, a_tutorial) > 0;
}

void TutorialManager::QueueTutorial(Ref<TutorialSequence> a_tutorial) {
  if (!a_tutorial || a_tutorial == m_activeTutorial || IsWaiting(a_tutorial)) return;
  a_tutorial->Reset();  // its conditions may still refer to objects from before a reload
  const int32_t before = a_tutorial->Predecessor();
  (before != 0 && !IsTutorialComplete(before) ? m_futureTutorials : m_queuedTutorials).push_back(a_tutorial);
  if (!m_updateTutorials) Start(UpdateTutorials());
}

void TutorialManager::AbortTutorial(TutorialSequence* a_tutorial) {
  const Ref<TutorialSequence> aborted(a_tutorial);
  if (!aborted) return;
  if (aborted == m_activeTutorial) return EndActive();
  aborted->Reset();
  std::erase(m_queuedTutorials, aborted);
  std::erase(m_futureTutorials, aborted);
}

void TutorialManager::ResetTutorialManager() {
  m_queuedTutorials.clear();
  m_futureTutorials.clear();
}

void TutorialManager::AbortAll() {
  AbortTutorial(ActiveTutorial());
  ResetTutorialManager();
  Runnable::Cancel(c_loadTown);
  if (WorldMapClientManager* map = WorldMapClientManager::Instance()) map->BlockMapInteraction = false;
  TownScreensPort::Get().AllowSelectedPanel();
}

// --- Active tutorial ---

void TutorialManager::EndActive() {
  const Ref<TutorialSequence> ended = std::exchange(m_activeTutorial, nullptr);
  if (!ended) return;
  ended->Reset();
  m_lastTutorialEnd = Clock::Game();
  m_lastTutorialID = ended->ID();
}
float TutorialManager::SecondsSinceLastTutorial() const {
  return m_lastTutorialEnd ? static_cast<float>(Clock::Game() - *m_lastTutorialEnd)
                           : std::numeric_limits<float>::infinity();
}

// Returns true if the tutorial has ended, also if one of its steps throws an exception. Otherwise UpdateTutorials would
// stop, and everything that the tutorial has disabled would stay disabled.
static bool IsOver(TutorialSequence& a_tutorial) {
  bool isOver = true;
  Guarded(&a_tutorial, "running the steps", [&] { isOver = a_tutorial.CheckComplete(); });
  return isOver;
}
static bool Starts(TutorialSequence& a_tutorial) {
  bool starts = false;
  Guarded(&a_tutorial, "checking the conditions", [&] { starts = a_tutorial.StartTutorial(); });
  return starts;
}

Routine TutorialManager::UpdateTutorials() {
  const Busy running(m_updateTutorials);
  while (m_activeTutorial || !m_queuedTutorials.empty()) {
    while (const Ref<TutorialSequence> active = m_activeTutorial) {
      const bool isOver = IsOver(*active);
      if (m_activeTutorial != active) {
        active->Reset();  // aborted by one of its own steps; the remaining steps may have been started after that
      } else if (isOver) {
        EndActive();
      } else {
        co_await NextFrame();
      }
    }
    const QorvSimClient* client = QorvSimClient::Instance();
    for (size_t i = 0; client && client->GameInitialized && i < m_queuedTutorials.size(); ++i) {
      const Ref<TutorialSequence> next = m_queuedTutorials[i];
      if (next && Starts(*next)) {
        m_activeTutorial = next;
        std::erase(m_queuedTutorials, next);
        if (const PlayerData* player = PlayerData::Current(); player && player->Analytics) {
          player->Analytics->m_tutorialTime = 0;
        }
        break;
      }
      co_await NextFrame();
    }
    Initialized = true;
    co_await Seconds(0.25f);
  }
}

TutorialMissionPanel* TutorialManager::InstantiateMissionPanel() {
  MainUICanvas* canvas = MainUICanvas::Instance();
  MissionPanel = canvas ? canvas->LoadAndInstantiateTID<TutorialMissionPanel>(m_missionPanelTID) : nullptr;
  return MissionPanel.Get();
}

}  // namespace qorv
