/*
 * Runs the work given at construction on a std::thread, which first records its name for
 * CurrentName().
 */
#include "foundation/threads/Thread.h"

#include <pthread.h>

#include <stdexcept>
#include <utility>

namespace qorv {
namespace {

thread_local std::string s_name;

}  // namespace

Thread::Thread(std::string a_name, std::function<void()> a_work)
    : m_name(std::move(a_name)), m_work(std::move(a_work)) {}

void Thread::Start() {
  if (!m_work) throw std::logic_error("The thread \"" + m_name + "\" was started before.");
  // Start() empties m_work, which is how a second call is noticed. The thread owns its name and
  // work and reads no members.
  m_thread = std::thread([name = m_name, work = std::exchange(m_work, nullptr)] {
    s_name = name;
    pthread_setname_np(pthread_self(), name.substr(0, 15).c_str());  // the system limits names to 15 characters
    work();
  });
}

void Thread::Join() {
  if (m_thread.joinable()) m_thread.join();
}

const std::string& Thread::CurrentName() {
  return s_name;
}

}  // namespace qorv
