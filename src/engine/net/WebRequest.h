// A request to a server or for a local file, which starts immediately in the background. Its state changes only between
// frames. Releasing the last Ref cancels the transfer. Wait for it with `co_await Done(request)`.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/routines/Operation.h"

namespace qorv {

class Bundle;
class SoundClip;
class Texture;
class WebForm;
struct Transfer;

using WebHeaders = std::map<std::string, std::string>;

class WebRequest final : public Operation {
  QORV_TYPE(WebRequest, Operation)
 public:
  // Accepts "http://" and "https://" URLs, and "file://" or "jar:file://" followed by an unescaped path below the data,
  // files or cache folder. Connecting times out after 10 seconds; there is no other timeout.
  static Ref<WebRequest> Get(const std::string& a_url, WebHeaders a_headers = {});
  static Ref<WebRequest> Post(const std::string& a_url, std::string a_body, WebHeaders a_headers = {});
  // Also sends the headers of the form. Headers of the same name in a_headers take precedence.
  static Ref<WebRequest> Post(const std::string& a_url, const WebForm& a_form, WebHeaders a_headers = {});
  // Reads a local file synchronously. Fails for web URLs.
  static Ref<WebRequest> Fetch(const std::string& a_url);

  int64_t Received() const { return m_received; }

  // These are empty until the request is done. A status of 400 or higher is an error as well, such as "404 Not Found".
  const std::string& Error() const;  // empty on success
  const std::string& Bytes() const;
  std::string_view Text() const;  // without a byte order mark
  // Return null if the response is not a PNG or JPEG picture larger than 8 x 8 pixels, not an OGG or WAV sound, or not
  // a bundle. AsPicture and AsSound decode again on every call, AsBundle always returns the same bundle.
  Ref<Texture> AsPicture() const;
  Ref<SoundClip> AsSound() const;
  Ref<Bundle> AsBundle() const;

  // By upper-case name. "STATUS" contains the status line, "HTTP/1.1 200 OK". Empty for local files and for successful
  // downloads through DownloadCache.
  const WebHeaders& Headers() const;

  // Updates all requests with the progress of the background thread. Called once per frame.
  static void UpdateAll();
  // The URLs of all unfinished requests, for tests that stop the clock while requests are running.
  static std::vector<std::string> UnfinishedUrls();
  static bool IsSending();  // for tests: true if a request was not sent completely yet

  // For a transfer that was not started yet or has already finished.
  explicit WebRequest(std::shared_ptr<Transfer> a_transfer);
  ~WebRequest() override;

 private:
  void Update();

  std::shared_ptr<Transfer> m_transfer;
  int64_t m_received = 0;
  mutable Ref<Bundle> m_bundle;
};

}  // namespace qorv
