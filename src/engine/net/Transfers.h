// Carries out web transfers in the background, one thread for all of them. Only the classes of this folder use it; the
// program talks to WebRequest.
#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

namespace qorv {

using WebHeaders = std::map<std::string, std::string>;

// One transfer, shared by the thread that asked for it and the thread that carries it out.
struct Transfer {
  // The order, unchanged once it has started.
  std::string url;
  std::optional<std::string> post;  // the body; none: GET
  WebHeaders headers;
  // What is done with a fine reply before it counts as finished; runs in the background. May set the error.
  std::function<void(Transfer&)> whenReceived;

  // May be read and written at any time.
  std::atomic<bool> dropped = false;  // nobody waits for it any more
  std::atomic<bool> sent = false;     // the server has the whole question
  std::atomic<int64_t> received = 0;
  std::atomic<int64_t> expected = 0;  // 0: unknown
  std::atomic<bool> finished = false;

  // The reply; belongs to the background until finished.
  std::string error;
  WebHeaders replyHeaders;  // by upper-case name
  std::string bytes;

  void Finish() {
    finished.store(true, std::memory_order_release);
    ++s_finished;
  }
  static inline std::atomic<int64_t> s_finished = 0;  // of all time; for tests that wait for the next one
};

class Transfers {
 public:
  static constexpr int64_t c_largestBody = 512ll << 20;

  static void Start(std::shared_ptr<Transfer> a_transfer);
  static void Drop(Transfer& a_transfer);
  // Work on files in the background, in the order of the calls; apart from the transfers, so that none waits for a
  // disk.
  static void OnDisk(std::function<void()> a_work);

  // Trusts the certificates of this file in place of the device's; for tests with a server of their own.
  static void Trust(std::string a_certificateFile);
};

}  // namespace qorv
