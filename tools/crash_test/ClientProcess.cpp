#include "tools/crash_test/ClientProcess.h"

#include <fcntl.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>

#include "tools/crash_test/SharedState.h"
#include "tools/crash_test/SimulatedPlayer.h"

namespace qorv {

ClientProcess::ClientProcess(PlayerAction a_action, uint32_t a_seed, const std::string& a_log, bool a_savesAlways) {
  SharedState::Clear();
  SharedState::Shared().savesAlways = a_savesAlways;
  m_process = ::fork();
  if (m_process != 0) return;
  ::prctl(PR_SET_PDEATHSIG, SIGKILL);
  const int log = ::open(a_log.c_str(), O_CREAT | O_TRUNC | O_WRONLY, 0600);
  ::dup2(log, STDOUT_FILENO);
  ::dup2(log, STDERR_FILENO);
  SimulatedPlayer(a_seed).Run(a_action);
}

bool ClientProcess::IsAlive() {
  if (m_process > 0 && ::waitpid(m_process, nullptr, WNOHANG) != 0) m_process = 0;
  return m_process > 0;
}

void ClientProcess::Kill() {
  if (m_process <= 0) return;
  ::kill(m_process, SIGKILL);
  ::waitpid(m_process, nullptr, 0);
  m_process = 0;
}

double ClientProcess::Seconds() const {
  return std::chrono::duration<double>(Time::now() - m_start).count();
}

std::string ClientProcess::Settle() {
  constexpr double c_longest = 240;
  const SharedState& state = SharedState::Shared();
  while (state.phase < SharedState::Settled && !state.hasQuit && IsAlive() && Seconds() < c_longest) ::usleep(1000);
  std::string fault = state.faults;
  if (state.hasQuit) return fault + "the client has quit; ";
  if (!IsAlive()) return fault + "the client has crashed; ";
  if (state.phase < SharedState::Settled) return fault + "the client hangs; ";
  return fault;
}

bool ClientProcess::Prepare() {
  constexpr double c_longest = 120;
  SharedState& state = SharedState::Shared();
  if (state.phase != SharedState::Settled) return false;
  state.phase = SharedState::Preparing;
  const double begin = Seconds();
  while (state.phase == SharedState::Preparing && IsAlive() && Seconds() - begin < c_longest) ::usleep(50);
  return state.phase == SharedState::Ready;
}

void ClientProcess::Act() {
  SharedState::Shared().phase = SharedState::Acting;
}

PaymentCheck::Counts ClientProcess::Counts() const {
  const SharedState& state = SharedState::Shared();
  return {.sold = std::max<int>(state.sold, SimulatedPlayer::CountUnprocessedPurchases()),
          .requested = state.requested,
          .confirmed = state.confirmed};
}

}  // namespace qorv
