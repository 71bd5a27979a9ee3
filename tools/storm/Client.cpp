/*
 * Starts the client in a forked process and steers it from the storm's side through the shared
 * board. Settle, Prepare and Act are called in this order, each moving on from the phase that the
 * one before reached. The waits also watch the process and the time, since a dead client no longer
 * changes its phase.
 */
#include "Client.h"

#include <fcntl.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>

#include "Board.h"
#include "Buyer.h"

namespace qorv {

Client::Client(Deed a_deed, uint32_t a_seed, const std::string& a_log, bool a_savesAlways) {
  // Must come before the fork, or the child could see the last client's phase.
  Board::Clear();
  Board::Shared().savesAlways = a_savesAlways;
  m_process = ::fork();
  // A failed fork leaves -1, which IsAlive and Kill treat as no process.
  if (m_process != 0) return;
  ::prctl(PR_SET_PDEATHSIG, SIGKILL);
  const int log = ::open(a_log.c_str(), O_CREAT | O_TRUNC | O_WRONLY, 0600);
  ::dup2(log, STDOUT_FILENO);
  ::dup2(log, STDERR_FILENO);
  Buyer(a_seed).Live(a_deed);
}

bool Client::IsAlive() {
  // waitpid gives 0 while the child runs. Otherwise the id is dropped, so Kill cannot hit a reused
  // one.
  if (m_process > 0 && ::waitpid(m_process, nullptr, WNOHANG) != 0) m_process = 0;
  return m_process > 0;
}

void Client::Kill() {
  if (m_process <= 0) return;
  ::kill(m_process, SIGKILL);
  ::waitpid(m_process, nullptr, 0);
  m_process = 0;
}

double Client::Seconds() const {
  return std::chrono::duration<double>(Time::now() - m_start).count();
}

std::string Client::Settle() {
  constexpr double c_longest = 240;
  const Board& board = Board::Shared();
  while (board.phase < Board::Settled && !board.hasLeft && IsAlive() && Seconds() < c_longest) ::usleep(1000);
  std::string fault = board.faults;
  if (board.hasLeft) return fault + "the client has quit; ";
  if (!IsAlive()) return fault + "the client has crashed; ";
  if (board.phase < Board::Settled) return fault + "the client hangs; ";
  return fault;
}

bool Client::Prepare() {
  constexpr double c_longest = 120;
  Board& board = Board::Shared();
  if (board.phase != Board::Settled) return false;
  board.phase = Board::Go;
  const double begin = Seconds();
  while (board.phase == Board::Go && IsAlive() && Seconds() - begin < c_longest) ::usleep(50);
  return board.phase == Board::Ready;
}

void Client::Act() {
  Board::Shared().phase = Board::Acting;
}

Verdict::Counts Client::Counts() const {
  const Board& board = Board::Shared();
  // A client killed right after a sale may not have put it on the board, but the store's file
  // still shows it.
  return {.sold = std::max<int>(board.sold, Buyer::CountSold()), .pressed = board.pressed, .told = board.told};
}

}  // namespace qorv
