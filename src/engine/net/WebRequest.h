// One request to a server, or for a file of the program by its address. It starts at once in the background; what is
// read here changes only between frames. Dropping the last Ref ends the transfer. Wait with `co_await Done(request)`.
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
  // "http://", "https://", and below the data, files and cache folders "file://" and "jar:file://" followed by the path
  // as it stands. There is no limit of time but 10 seconds for connecting.
  static Ref<WebRequest> Get(const std::string& a_url, WebHeaders a_headers = {});
  static Ref<WebRequest> Post(const std::string& a_url, std::string a_body, WebHeaders a_headers = {});
  // The form's own headers go along; equal names in a_headers win.
  static Ref<WebRequest> Post(const std::string& a_url, const WebForm& a_form, WebHeaders a_headers = {});
  // Waits for a file of the program; web addresses are refused.
  static Ref<WebRequest> Fetch(const std::string& a_url);

  int64_t Received() const { return m_received; }

  // Once done. A status of 400 and more is an error too: "404 Not Found".
  const std::string& Error() const;  // empty when all went well
  const std::string& Bytes() const;
  std::string_view Text() const;  // without a byte-order mark
  // None when the reply is no PNG or JPEG of more than 8 x 8 pixels, no OGG or WAV, no bundle. Pictures and sounds are
  // decoded anew by each call, a bundle is opened by the first one and stays the same.
  Ref<Texture> AsPicture() const;
  Ref<SoundClip> AsSound() const;
  Ref<Bundle> AsBundle() const;

  // By upper-case name; "STATUS" is "HTTP/1.1 200 OK". None for files and for downloads through the cache.
  const WebHeaders& Headers() const;

  // Takes over what the background has done since the last frame.
  static void Deliver();
  // The addresses of those that are not done; for tests that stop the clock meanwhile.
  static std::vector<std::string> UnderWay();
  static bool IsSending();  // for tests: one of them has not reached its server yet

  // Made before its transfer starts, or around one that has finished.
  explicit WebRequest(std::shared_ptr<Transfer> a_transfer);
  ~WebRequest() override;

 private:
  void Update();

  std::shared_ptr<Transfer> m_transfer;
  int64_t m_received = 0;
  mutable Ref<Bundle> m_bundle;
};

}  // namespace qorv
