#include "engine/net/Transfers.h"

#include <curl/curl.h>
#include <signal.h>
#include <sys/resource.h>

#include <algorithm>
#include <charconv>
#include <list>
#include <mutex>
#include <vector>

#include "engine/device/Network.h"
#include "engine/net/Url.h"
#include "foundation/text/Letters.h"
#include "foundation/threads/Thread.h"
#include "foundation/threads/Worker.h"

namespace qorv {
namespace {

constexpr long c_connectSeconds = 10;
constexpr int c_maxRedirects = 5;

std::string s_certificateFile;

void PrepareThread() {
  // A low priority, so that transfers do not slow down the game's frames.
  ::setpriority(PRIO_PROCESS, static_cast<id_t>(::gettid()), 10);
  // Writing to a closed connection should return an error instead of raising SIGPIPE.
  sigset_t signals;
  ::sigemptyset(&signals);
  ::sigaddset(&signals, SIGPIPE);
  ::pthread_sigmask(SIG_BLOCK, &signals, nullptr);
}

// HTTP/2 and later do not transmit the reason phrase.
std::string_view ReasonFor(long a_status) {
  constexpr std::pair<long, std::string_view> reasons[] = {{200, "OK"},
                                                           {201, "Created"},
                                                           {204, "No Content"},
                                                           {206, "Partial Content"},
                                                           {302, "Found"},
                                                           {304, "Not Modified"},
                                                           {400, "Bad Request"},
                                                           {401, "Unauthorized"},
                                                           {403, "Forbidden"},
                                                           {404, "Not Found"},
                                                           {408, "Request Timeout"},
                                                           {409, "Conflict"},
                                                           {410, "Gone"},
                                                           {429, "Too Many Requests"},
                                                           {500, "Internal Server Error"},
                                                           {502, "Bad Gateway"},
                                                           {503, "Service Unavailable"},
                                                           {504, "Gateway Timeout"}};
  for (auto [status, reason] : reasons) {
    if (status == a_status) return reason;
  }
  return "Unknown";
}

// One HTTP request with its response. A redirect creates another Exchange.
class Exchange {
 public:
  Exchange(std::shared_ptr<Transfer> a_transfer, const Url& a_url, int a_redirects, bool a_sameServer)
      : m_transfer(std::move(a_transfer)),
        m_url(a_url),
        m_redirects(a_redirects),
        m_sameServer(a_sameServer),
        m_handle(curl_easy_init()) {
    Transfer& transfer = *m_transfer;
    Set(CURLOPT_URL, a_url.Text().c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    if (a_url.IsThisDevice()) Set(CURLOPT_PROXY, "");  // ignore $http_proxy: a proxy would connect to itself
    Set(CURLOPT_CONNECTTIMEOUT, c_connectSeconds);
    Set(CURLOPT_MAXFILESIZE_LARGE, static_cast<curl_off_t>(Transfers::c_largestBody));
    Set(CURLOPT_SUPPRESS_CONNECT_HEADERS, 1L);
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_QUICK_EXIT, 1L);  // do not wait for a slow DNS lookup when a request is cancelled
    if (!s_certificateFile.empty()) Set(CURLOPT_CAINFO, s_certificateFile.c_str());
    Set(CURLOPT_ERRORBUFFER, m_problem);
    Set(CURLOPT_HEADERFUNCTION, &OnHeader);
    Set(CURLOPT_HEADERDATA, this);
    Set(CURLOPT_WRITEFUNCTION, &OnBytes);
    Set(CURLOPT_WRITEDATA, this);
    if (transfer.post) {
      Set(CURLOPT_POST, 1L);
      Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(transfer.post->size()));
      Set(CURLOPT_POSTFIELDS, transfer.post->c_str());
      AddHeader("Expect:");  // do not wait for "100 Continue" before sending large bodies
    }
    for (const auto& [name, value] : transfer.headers) {
      // After a redirect to another server, the caller's headers are not sent, since they may contain credentials. Only
      // the range is kept.
      if (a_sameServer || ToUpper(name) == "RANGE") AddHeader(value.empty() ? name + ";" : name + ": " + value);
    }
    Set(CURLOPT_HTTPHEADER, m_headers);
  }
  ~Exchange() {
    curl_easy_cleanup(m_handle);
    curl_slist_free_all(m_headers);
  }
  Exchange(const Exchange&) = delete;
  Exchange& operator=(const Exchange&) = delete;

  CURL* Handle() const { return m_handle; }
  Transfer& GetTransfer() const { return *m_transfer; }

  void UpdateSent() {
    long head = 0;
    curl_off_t body = 0;
    curl_easy_getinfo(m_handle, CURLINFO_REQUEST_SIZE, &head);
    curl_easy_getinfo(m_handle, CURLINFO_SIZE_UPLOAD_T, &body);
    const size_t whole = m_transfer->post ? m_transfer->post->size() : 0;
    if (head > 0 && static_cast<size_t>(body) >= whole) m_transfer->sent = true;
  }

  // Returns the request that follows a redirect, or null. Only GET requests are redirected, and only to http and https.
  std::unique_ptr<Exchange> Redirect() const {
    bool moved = m_status == 301 || m_status == 302 || m_status == 303 || m_status == 307 || m_status == 308;
    auto location = m_responseHeaders.find("LOCATION");
    if (!moved || location == m_responseHeaders.end() || m_transfer->post || m_redirects == c_maxRedirects)
      return nullptr;
    std::optional<Url> target = m_url.Resolve(location->second);
    if (!target || !target->IsWeb()) return nullptr;
    bool sameServer = m_sameServer && target->Scheme() == m_url.Scheme() && target->Authority() == m_url.Authority();
    return std::make_unique<Exchange>(m_transfer, *target, m_redirects + 1, sameServer);
  }

  void Finish(CURLcode a_result, Worker& a_disk) {
    Transfer& transfer = *m_transfer;
    transfer.responseHeaders = std::move(m_responseHeaders);
    if (a_result != CURLE_OK) {
      transfer.error = Describe(a_result);
    } else {
      transfer.bytes = std::move(m_bytes);
      if (m_status >= 400) transfer.error = transfer.responseHeaders["STATUS"].substr(9);
    }
    if (transfer.error.empty() && transfer.onReceived) {
      a_disk.Add([kept = m_transfer] {
        kept->onReceived(*kept);
        kept->Finish();
      });
    } else {
      transfer.Finish();
    }
  }

 private:
  template <class T>
  void Set(CURLoption a_option, T a_value) {
    curl_easy_setopt(m_handle, a_option, a_value);
  }

  void AddHeader(const std::string& a_line) {
    // A line break would allow a value to inject further headers.
    if (a_line.find_first_of(std::string_view("\r\n\0", 3)) != std::string::npos) return;
    m_headers = curl_slist_append(m_headers, a_line.c_str());
  }

  // The request layer classifies errors by these texts.
  std::string Describe(CURLcode a_result) const {
    std::string reason = m_problem[0] ? m_problem : curl_easy_strerror(a_result);
    if (!Reached(CURLINFO_NAMELOOKUP_TIME_T)) return "Could not resolve host: " + m_url.Host();
    if (!Reached(CURLINFO_PRETRANSFER_TIME_T)) return "failed to connect to " + m_url.Host() + ": " + reason;
    return "The connection was lost: " + reason;
  }

  bool Reached(CURLINFO a_step) const {
    curl_off_t microseconds = 0;
    curl_easy_getinfo(m_handle, a_step, &microseconds);
    return microseconds > 0;
  }

  static size_t OnHeader(const char* a_data, size_t, size_t a_size, Exchange* a_exchange) {
    a_exchange->ReadHeader(std::string_view(a_data, a_size));
    return a_size;
  }

  void ReadHeader(std::string_view a_line) {
    if (a_line.starts_with("HTTP/")) {
      m_responseHeaders.clear();
      std::string_view rest = Trim(a_line.substr(std::min(a_line.find(' '), a_line.size())));
      m_status = 0;
      const char* end = std::from_chars(rest.data(), rest.data() + rest.size(), m_status).ptr;
      std::string_view reason = Trim(rest.substr(static_cast<size_t>(end - rest.data())));
      std::string status = "HTTP/1.1 " + std::to_string(m_status) + " ";
      m_responseHeaders["STATUS"] = status.append(reason.empty() ? ReasonFor(m_status) : reason);
      return;
    }
    size_t colon = a_line.find(':');
    if (colon == std::string_view::npos) return;
    std::string name = ToUpper(Trim(a_line.substr(0, colon)));
    if (name == "STATUS") return;  // some servers send a header of this name, which would replace the status line
    std::string& value = m_responseHeaders[name];
    if (!value.empty()) value += ", ";
    value += Trim(a_line.substr(colon + 1));
  }

  static size_t OnBytes(const char* a_data, size_t, size_t a_size, Exchange* a_exchange) {
    return a_exchange->ReadBytes(std::string_view(a_data, a_size)) ? a_size : CURL_WRITEFUNC_ERROR;
  }

  bool ReadBytes(std::string_view a_bytes) {
    if (m_bytes.empty()) {
      curl_off_t length = 0;
      curl_easy_getinfo(m_handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
      if (length > 0) m_bytes.reserve(static_cast<size_t>(length));
      if (length > 0 && !IsRedirect()) m_transfer->expected = length;
    }
    if (m_bytes.size() + a_bytes.size() > static_cast<size_t>(Transfers::c_largestBody)) return false;
    m_bytes += a_bytes;
    if (!IsRedirect()) m_transfer->received = static_cast<int64_t>(m_bytes.size());
    return true;
  }

  bool IsRedirect() const { return m_status / 100 == 3; }

  std::shared_ptr<Transfer> m_transfer;
  Url m_url;
  int m_redirects;
  bool m_sameServer;  // true while all redirects have led to the original server
  CURL* m_handle;
  curl_slist* m_headers = nullptr;
  char m_problem[CURL_ERROR_SIZE] = {};
  long m_status = 0;
  WebHeaders m_responseHeaders;
  std::string m_bytes;
};

class NetworkThread {
 public:
  explicit NetworkThread(Worker& a_disk) : m_disk(a_disk), m_multi(curl_multi_init()) { m_thread.Start(); }

  void End() {
    {
      std::lock_guard lock(m_mutex);
      m_stop = true;
    }
    Wake();
    m_thread.Join();
  }

  void Start(std::shared_ptr<Transfer> a_transfer) {
    {
      std::lock_guard lock(m_mutex);
      m_pending.push_back(std::move(a_transfer));
    }
    Wake();
  }

  void Wake() { curl_multi_wakeup(m_multi); }

 private:
  void Run() {
    PrepareThread();
    while (TakePending()) {
      int running = 0;
      curl_multi_perform(m_multi, &running);
      for (const std::unique_ptr<Exchange>& exchange : m_exchanges) exchange->UpdateSent();
      int left = 0;
      while (CURLMsg* message = curl_multi_info_read(m_multi, &left)) {
        if (message->msg == CURLMSG_DONE) End(message->easy_handle, message->data.result);
      }
      curl_multi_poll(m_multi, nullptr, 0, 3600 * 1000, nullptr);
    }
    while (!m_exchanges.empty()) Remove(m_exchanges.begin());
  }

  bool TakePending() {
    for (auto exchange = m_exchanges.begin(); exchange != m_exchanges.end();) {
      auto next = std::next(exchange);
      if ((*exchange)->GetTransfer().cancelled) Remove(exchange);
      exchange = next;
    }
    std::vector<std::shared_ptr<Transfer>> pending;
    {
      std::lock_guard lock(m_mutex);
      if (m_stop) return false;
      pending.swap(m_pending);
    }
    for (std::shared_ptr<Transfer>& transfer : pending) {
      if (!transfer->cancelled) Begin(std::move(transfer));
    }
    return true;
  }

  void Begin(std::shared_ptr<Transfer> a_transfer) {
    Transfer& transfer = *a_transfer;
    std::optional<Url> url = Url::Parse(transfer.url);
    if (!url || !url->IsWeb()) {
      transfer.error = "failed to connect to the server: not a web address";
    } else if (Network::Kind() == NetworkKind::None && !url->IsThisDevice()) {
      transfer.error = "The Internet connection appears to be offline.";
    } else {
      Add(std::make_unique<Exchange>(std::move(a_transfer), *url, 0, true));
      return;
    }
    transfer.Finish();
  }

  void Add(std::unique_ptr<Exchange> a_exchange) {
    curl_multi_add_handle(m_multi, a_exchange->Handle());
    m_exchanges.push_back(std::move(a_exchange));
  }

  void Remove(std::list<std::unique_ptr<Exchange>>::iterator a_exchange) {
    curl_multi_remove_handle(m_multi, (*a_exchange)->Handle());
    m_exchanges.erase(a_exchange);
  }

  void End(CURL* a_handle, CURLcode a_result) {
    auto exchange = std::find_if(m_exchanges.begin(), m_exchanges.end(),
                                 [&](const std::unique_ptr<Exchange>& a_one) { return a_one->Handle() == a_handle; });
    if (std::unique_ptr<Exchange> next = a_result == CURLE_OK ? (*exchange)->Redirect() : nullptr) {
      Add(std::move(next));
    } else {
      (*exchange)->Finish(a_result, m_disk);
    }
    Remove(exchange);
  }

  Worker& m_disk;
  CURLM* m_multi;
  std::list<std::unique_ptr<Exchange>> m_exchanges;  // used only by this thread
  std::mutex m_mutex;
  std::vector<std::shared_ptr<Transfer>> m_pending;
  bool m_stop = false;
  Thread m_thread{"Transfers", [this] { Run(); }};
};

struct Threads {
  Worker disk{"TransferFiles", &PrepareThread};
  NetworkThread network{disk};
};

Threads& Running() {
  static const CURLcode prepared = curl_global_init(CURL_GLOBAL_DEFAULT);
  // Never freed: the threads use each other, and requests may still be cancelled during static destruction.
  static Threads* threads = new Threads;
  struct AtExit {
    ~AtExit() {
      threads->network.End();
      threads->disk.Finish();
    }
  };
  static AtExit atExit;
  (void)prepared;
  return *threads;
}

}  // namespace

void Transfers::Start(std::shared_ptr<Transfer> a_transfer) {
  Running().network.Start(std::move(a_transfer));
}

void Transfers::Cancel(Transfer& a_transfer) {
  a_transfer.cancelled = true;
  Running().network.Wake();
}

void Transfers::RunOnDiskThread(std::function<void()> a_work) {
  Running().disk.Add(std::move(a_work));
}

void Transfers::SetCertificateFile(std::string a_certificateFile) {
  s_certificateFile = std::move(a_certificateFile);
}

}  // namespace qorv
