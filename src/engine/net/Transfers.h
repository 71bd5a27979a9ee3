// Performs HTTP transfers on one background thread. Outside of this folder, only RunOnDiskThread is used; requests are
// sent with WebRequest.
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

// One transfer, shared by the calling thread and the background thread.
struct Transfer {
  // The request. Must not change after Transfers::Start.
  std::string url;
  std::optional<std::string> post;  // request body; std::nullopt for GET
  WebHeaders headers;
  // Called on the disk thread for a successful response, before the transfer is marked as finished. May set `error`.
  std::function<void(Transfer&)> onReceived;

  // These may be read and written by any thread at any time.
  std::atomic<bool> cancelled = false;  // cancelled by the caller
  std::atomic<bool> sent = false;       // the request was sent completely
  std::atomic<int64_t> received = 0;
  std::atomic<int64_t> expected = 0;  // response size in bytes; 0 if unknown
  std::atomic<bool> finished = false;

  // The response. Must not be read before `finished` is true.
  std::string error;
  WebHeaders responseHeaders;  // by upper-case name
  std::string bytes;

  void Finish() {
    finished.store(true, std::memory_order_release);
    ++s_finished;
  }
  // Number of all finished transfers, for tests that wait for the next one.
  static inline std::atomic<int64_t> s_finished = 0;
};

class Transfers {
 public:
  static constexpr int64_t c_largestBody = 512ll << 20;

  static void Start(std::shared_ptr<Transfer> a_transfer);
  static void Cancel(Transfer& a_transfer);
  // Runs the work on a separate thread for file access, in the order of the calls, so that transfers never wait for the
  // disk.
  static void RunOnDiskThread(std::function<void()> a_work);

  // Replaces the device's trusted certificates by those in the file. For tests with their own server.
  static void SetCertificateFile(std::string a_certificateFile);
};

}  // namespace qorv
