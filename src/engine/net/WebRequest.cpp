#include "engine/net/WebRequest.h"

#include <algorithm>
#include <filesystem>
#include <vector>

#include "engine/content/Bundle.h"
#include "engine/frame/FrameLoop.h"
#include "engine/net/Transfers.h"
#include "engine/net/WebForm.h"
#include "engine/sound/SoundClip.h"
#include "engine/view/Texture.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/types/Describe.h"

namespace qorv {
namespace {

// The unfinished requests in the order of their creation. Never freed: requests may still be destroyed during static
// destruction.
std::vector<WebRequest*>& Unfinished() {
  static std::vector<WebRequest*>& requests = *new std::vector<WebRequest*>;
  return requests;
}

// Returns the path of a file URL, or an empty text for any other URL.
std::string_view PathOf(std::string_view a_url) {
  for (std::string_view prefix : {"file://", "jar:file://"}) {
    if (a_url.starts_with(prefix)) return a_url.substr(prefix.size());
  }
  return {};
}

bool IsReadable(const std::filesystem::path& a_path) {
  for (const std::string& folder : {Folders::Data(), Folders::Files(), Folders::Cache()}) {
    std::error_code missing;
    std::filesystem::path root = std::filesystem::canonical(folder, missing);
    if (!missing && std::mismatch(root.begin(), root.end(), a_path.begin(), a_path.end()).first == root.end())
      return true;
  }
  return false;
}

void ReadFile(Transfer& a_transfer) {
  std::string_view path = PathOf(a_transfer.url);
  std::error_code missing;
  std::filesystem::path file = std::filesystem::canonical(path, missing);
  try {
    if (missing || !IsReadable(file)) throw FileError(FileError::Missing, "No such file: " + std::string(path));
    a_transfer.bytes = Files::Read(file);
    a_transfer.received = static_cast<int64_t>(a_transfer.bytes.size());
  } catch (const FileError& error) {
    a_transfer.error = std::string("FileNotFoundException: ") + error.what();
  }
  a_transfer.Finish();
}

Ref<WebRequest> Start(const std::string& a_url, std::optional<std::string> a_body, WebHeaders a_headers) {
  auto transfer = std::make_shared<Transfer>();
  transfer->url = a_url;
  transfer->post = std::move(a_body);
  transfer->headers = std::move(a_headers);
  Ref<WebRequest> request = New<WebRequest>(transfer);
  if (PathOf(a_url).empty()) {
    Transfers::Start(transfer);
  } else {
    Transfers::RunOnDiskThread([transfer] { ReadFile(*transfer); });
  }
  return request;
}

}  // namespace

QORV_DESCRIBE(WebRequest) {}

Ref<WebRequest> WebRequest::Get(const std::string& a_url, WebHeaders a_headers) {
  return Start(a_url, std::nullopt, std::move(a_headers));
}

Ref<WebRequest> WebRequest::Post(const std::string& a_url, std::string a_body, WebHeaders a_headers) {
  return Start(a_url, std::move(a_body), std::move(a_headers));
}

Ref<WebRequest> WebRequest::Post(const std::string& a_url, const WebForm& a_form, WebHeaders a_headers) {
  a_headers.insert(a_form.headers.begin(), a_form.headers.end());
  return Start(a_url, a_form.Body(), std::move(a_headers));
}

Ref<WebRequest> WebRequest::Fetch(const std::string& a_url) {
  auto transfer = std::make_shared<Transfer>();
  transfer->url = a_url;
  ReadFile(*transfer);
  return New<WebRequest>(transfer);
}

WebRequest::WebRequest(std::shared_ptr<Transfer> a_transfer) : m_transfer(std::move(a_transfer)) {
  Update();
  if (Done()) return;
  [[maybe_unused]] static const bool registered = FrameLoop::Register(FrameLoop::Phase::Inbox, &WebRequest::UpdateAll);
  Unfinished().push_back(this);
}

WebRequest::~WebRequest() {
  if (Done()) return;
  std::erase(Unfinished(), this);
  Transfers::Cancel(*m_transfer);
}

void WebRequest::UpdateAll() {
  if (Unfinished().empty()) return;
  for (WebRequest* request : Unfinished()) request->Update();
  std::erase_if(Unfinished(), [](const WebRequest* a_request) { return a_request->Done(); });
}

std::vector<std::string> WebRequest::UnfinishedUrls() {
  std::vector<std::string> addresses;
  for (const WebRequest* request : Unfinished()) addresses.push_back(request->m_transfer->url);
  return addresses;
}

bool WebRequest::IsSending() {
  return std::ranges::any_of(Unfinished(), [](const WebRequest* a_request) { return !a_request->m_transfer->sent; });
}

void WebRequest::Update() {
  m_received = std::max<int64_t>(m_received, m_transfer->received);
  if (m_transfer->finished.load(std::memory_order_acquire)) {
    Finish();
  } else if (int64_t expected = m_transfer->expected; expected > 0) {
    float share = static_cast<float>(static_cast<double>(m_received) / static_cast<double>(expected));
    SetProgress(std::clamp(share, Progress(), 1.0f));
  }
}

const std::string& WebRequest::Error() const {
  static const std::string none;
  return Done() ? m_transfer->error : none;
}

const std::string& WebRequest::Bytes() const {
  static const std::string none;
  return Done() ? m_transfer->bytes : none;
}

std::string_view WebRequest::Text() const {
  std::string_view text = Bytes();
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  return text;
}

Ref<Texture> WebRequest::AsPicture() const {
  Ref<Texture> picture = Bytes().empty() ? nullptr : Texture::Decode(Bytes());
  // Some servers return a tiny placeholder instead of an error if they have no picture.
  constexpr int c_noPicture = 8;
  const bool isNone = picture && picture->Width() <= c_noPicture && picture->Height() <= c_noPicture;
  return isNone ? nullptr : picture;
}

Ref<SoundClip> WebRequest::AsSound() const {
  return Bytes().empty() ? nullptr : SoundClip::Decode(Bytes());
}

Ref<Bundle> WebRequest::AsBundle() const {
  if (!m_bundle && !Bytes().empty()) m_bundle = Bundle::Open(Bytes());
  return m_bundle;
}

const WebHeaders& WebRequest::Headers() const {
  static const WebHeaders none;
  return Done() ? m_transfer->responseHeaders : none;
}

}  // namespace qorv
