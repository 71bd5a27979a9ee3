#include "simulation/combat/GameLogicProcessManager.h"

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/PreCombatTimer.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

QORV_DESCRIBE(GameLogicProcessManager) {
  type.Namespace("QorvSim.Common");
}

LogSubSystem& GameLogicProcessManager::SubSys = LogSubSystem::Create("LogicUpdate");

void GameLogicProcessManager::ResetFrameCount() {
  m_frameCount = 0;
  m_time = 0;
  m_ticksForTime = 0;
  m_suspendCatchUpFrames = 0;
  m_pathFindsThisFrame = 0;  // searches before a battle must not count, because a replay does not repeat them
  m_reservedPathFindFrames.clear();
  m_pathFindReservationCounts.fill(0);
  FrameRateMultiplier = 1;
}

void GameLogicProcessManager::Update(float a_deltaTime) {
  if (m_forceReconnect && CanReload()) {
    m_forceReconnect = false;
    ServerActionManager::ForceRestart();
  }
  m_time += a_deltaTime * static_cast<float>(FrameRateMultiplier);
  constexpr float c_minute = 60;
  if (m_time >= c_minute && m_ticksForTime >= 60 * c_ticksPerSecond) {
    m_time -= c_minute;
    m_ticksForTime -= 60 * c_ticksPerSecond;
  }
  // Limits the ticks per frame. The rest runs in the next frames.
  int32_t due = std::min(static_cast<int32_t>(m_time * c_ticksPerSecond) - m_ticksForTime, c_elapsedFrameCap);
  if (m_suspendCatchUpFrames > 0) {
    // The missed ticks replace the ticks that are due. Advance m_time accordingly.
    m_time += static_cast<float>(m_suspendCatchUpFrames - due) / float{c_ticksPerSecond};
    due = std::exchange(m_suspendCatchUpFrames, 0);
    m_performingCatchUp = true;
  }
  for (int32_t i = due; i > 0; --i) UpdateFixed();
  m_performingCatchUp = false;
}

void GameLogicProcessManager::UpdateFixed() {
  Tick();
  ++m_frameCount;
  ++m_ticksForTime;
  m_pathFindsThisFrame = std::exchange(ReservationsAt(m_frameCount), 0);
}

static bool Contains(const std::vector<InterfaceRef<GameLogicProcessManager::IProcess>>& a_list,
                     const InterfaceRef<GameLogicProcessManager::IProcess>& a_process) {
  return std::find(a_list.begin(), a_list.end(), a_process) != a_list.end();
}

void GameLogicProcessManager::Tick() {
  InputRecorder* input = Game ? Game->Input.Get() : nullptr;
  if (input) input->Playback();
  if (!m_removedProcesses.empty()) {
    std::erase_if(m_activeProcesses,
                  [this](const auto& a_process) { return Contains(m_removedProcesses, a_process.process); });
    m_removedProcesses.clear();
  }
  m_activeProcesses.insert(m_activeProcesses.end(), m_newProcesses.begin(), m_newProcesses.end());
  m_newProcesses.clear();
  if (Game && Game->CurrentTown) Game->CurrentTown->CalculatePush();

  if (input && input->IsRecording()) AnalyticsPort::Get().TickStart();
  // A process may clear the list, which moves its end before the current position. So compare with < instead of !=.
  m_isTicking = true;
  for (auto active = m_activeProcesses.begin(); active < m_activeProcesses.end(); ++active) {
    if (active->isSleeping) continue;
    const InterfaceRef<IProcess>& process = active->process;
    if (m_removedProcesses.empty() || !Contains(m_removedProcesses, process)) process->LogicUpdate();
  }
  m_isTicking = false;
  m_cleared.clear();
  if (input && input->IsRecording()) AnalyticsPort::Get().TickEnd();
}

GameLogicProcessManager::ActiveProcess* GameLogicProcessManager::FindProcess(const IProcess* a_process) {
  for (ActiveProcesses* list : {&m_activeProcesses, &m_newProcesses}) {
    const auto found = std::ranges::find(*list, a_process, [](const ActiveProcess& a) { return a.process.Get(); });
    if (found != list->end()) return &*found;
  }
  return nullptr;
}

void GameLogicProcessManager::AddProcess(InterfaceRef<IProcess> a_process, bool a_isSleeping) {
  std::erase(m_removedProcesses, a_process);
  if (ActiveProcess* known = FindProcess(a_process.Get())) {
    known->isSleeping = a_isSleeping;
  } else {
    m_newProcesses.push_back({std::move(a_process), a_isSleeping});
  }
}
void GameLogicProcessManager::WakeProcess(const IProcess& a_process) {
  if (ActiveProcess* known = FindProcess(&a_process)) known->isSleeping = false;
}
void GameLogicProcessManager::RemoveProcess(const InterfaceRef<IProcess>& a_process) {
  m_removedProcesses.push_back(a_process);
  std::erase_if(m_newProcesses, [this](const auto& a) { return a.process == m_removedProcesses.back(); });
}
void GameLogicProcessManager::ClearActiveProcesses() {
  if (m_isTicking) m_cleared.insert(m_cleared.end(), m_activeProcesses.begin(), m_activeProcesses.end());
  m_activeProcesses.clear();
  m_newProcesses.clear();
}

// --- Suspend and resume ---

void GameLogicProcessManager::DevicePause() {
  AnalyticsPort::Get().BatteryLevel("suspend");
  m_devicePaused = true;
  m_suspendTime = TimeUtility::Local();
}

int32_t GameLogicProcessManager::MissedTicks(TimeSpan a_absence, int32_t a_limit) const {
  const double ticks = a_absence.TotalSeconds() * FrameRateMultiplier * c_ticksPerSecond;
  return static_cast<int32_t>(std::clamp(ticks, 0.0, static_cast<double>(a_limit)));
}

void GameLogicProcessManager::DeviceResume() {
  if (!std::exchange(m_devicePaused, false)) return;
  AnalyticsPort::Get().BatteryLevel("resume");
  const TimeSpan absence = TimeUtility::Local() - m_suspendTime;
  const auto stage = Game && Game->Combat ? Game->Combat->CurrentStage : CombatManager::Stage::OutOfCombat;
  if (stage == CombatManager::Stage::CombatUnderWay) {
    m_suspendCatchUpFrames = MissedTicks(absence, c_maxSuspendCatchUpFrames);
  } else if (stage == CombatManager::Stage::PreCombat) {
    m_suspendCatchUpFrames = MissedTicks(absence, PreCombatTimer::TotalTicks());
  } else if (absence.TotalSeconds() >= double{TownViewPort::Get().SuspendTimeout()}) {
    m_forceReconnect = true;
  }
}

bool GameLogicProcessManager::CanReload() const {
  const bool isAtBattle = Game && Game->Combat && Game->Combat->CurrentStage != CombatManager::Stage::OutOfCombat;
  const bool isEditing = Game && Game->PlayerTown && Game->PlayerTown->HasTownSnapshot();
  return !isAtBattle && !isEditing && !ClientPort::Get().IsShowingRewards();
}

void GameLogicProcessManager::SimulatePauseTime(int32_t a_seconds) {
  m_devicePaused = true;
  m_suspendTime = TimeUtility::Local() - TimeSpan::FromSeconds(a_seconds);
  DeviceResume();
}

// --- Path searches ---

bool GameLogicProcessManager::CanPerformPathfindsThisFrame(const UnitInstance& a_requestor, bool a_shouldReserve) {
  int32_t reserved = -1;
  if (a_shouldReserve) {
    const auto found = m_reservedPathFindFrames.find(&a_requestor);
    reserved = found != m_reservedPathFindFrames.end() ? found->second.tick : 0;
  }
  if (reserved == m_frameCount || m_pathFindsThisFrame < MAX_PATHFINDS_PER_FRAME) {
    RequestPathfind(a_requestor, a_shouldReserve);
    return true;
  }
  if (!a_shouldReserve || reserved > m_frameCount) return false;
  for (int32_t ahead = 1; ahead <= static_cast<int32_t>(m_pathFindReservationCounts.size()); ++ahead) {
    int32_t& reservations = ReservationsAt(m_frameCount + ahead);
    if (reservations >= MAX_PATHFINDS_PER_FRAME) continue;
    ++reservations;
    m_reservedPathFindFrames[&a_requestor] = {&a_requestor, m_frameCount + ahead};
    break;
  }
  return false;
}

void GameLogicProcessManager::RequestPathfind(const UnitInstance& a_requestor, bool a_shouldReserve) {
  int32_t reserved = -1;
  const auto found = a_shouldReserve ? m_reservedPathFindFrames.find(&a_requestor) : m_reservedPathFindFrames.end();
  if (found != m_reservedPathFindFrames.end()) {
    reserved = found->second.tick;
    m_reservedPathFindFrames.erase(found);
  }
  if (reserved != m_frameCount) ++m_pathFindsThisFrame;
}

void GameLogicProcessManager::ReleasePathFindReservation(const UnitInstance& a_requestor) {
  const auto found = m_reservedPathFindFrames.find(&a_requestor);
  if (found == m_reservedPathFindFrames.end()) return;
  const int32_t tick = found->second.tick;
  if (tick > m_frameCount) {
    --ReservationsAt(tick);
  } else if (tick == m_frameCount && tick >= 1) {
    --m_pathFindsThisFrame;
  }
  m_reservedPathFindFrames.erase(found);
}

}  // namespace qorv
