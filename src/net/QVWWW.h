// The HTTP client of the game. Plain requests are sent immediately and run in parallel. Transactions change an account
// and run one at a time: each sends a single-use token and gets the next one with its response. Nothing is sent before
// the first connectivity check has finished. Requests can be polled, or awaited in a routine:
//
//   const Ref<QVWWW::Request> request = QVWWW::RequestContents(url, form);
//   co_await request;
//   if (request->Status() == QVWWW::Status::Success) Use(request->json());
#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>

#include "engine/net/WebForm.h"
#include "engine/net/WebRequest.h"
#include "foundation/json/Json.h"
#include "net/Reachability.h"
#include "net/StallDetection.h"
#include "platform/ports/TransactionPort.h"
#include "storage/SecureData.h"

namespace qorv {

enum class PreferredNetwork : int32_t { Any, WiFiOnly, UseDefault };
QORV_ENUM(PreferredNetwork)

struct QVWWWOptions {
  float timeout = -1;                          // seconds; 0: none, negative: the default
  Reachability::StatusCallback networkChange;  // called if the connection changes during the request
  PreferredNetwork preferredNetwork = PreferredNetwork::UseDefault;
  Ref<StallDetection> stallDetection;  // used instead of the timeout
  bool sendOnConnection = false;       // waits for a connection instead of failing without one
  WebHeaders headers;
};

class QVWWW : public MonoSingleton<QVWWW> {
  QORV_TYPE(QVWWW, MonoSingleton<QVWWW>)
 public:
  static constexpr const char* LOGIN_REQUEST = "Login_Request";
  static constexpr int32_t DEVICE_BANNED = 205;
  static constexpr int32_t INVALID_TOKEN = 206;
  static constexpr int32_t EXPIRED_TOKEN = 207;

  // From 400 on, the values are HTTP status codes, including codes that are not listed here.
  enum class Status : int32_t {
    Initialized,
    Queued,
    InProgress,
    Validating,
    UnknownError,  // from here on the request is done
    Invalid,
    QueueFull,
    Unavailable,
    NoConnection,
    UnableToRetrieveToken,
    InvalidToken,
    CRCMismatch,
    Stalled,
    TransactionCanceled,
    DeviceBanned,
    OutOfDate,
    Success = 200,
    NotModified = 304,
    BadRequest = 400,
    Unauthorized,
    PaymentRequired,
    Forbidden,
    NotFound,
    MethodNotAllowed,
    NotAcceptable,
    ProxyAuthenticationRequired,
    TimedOut,
    Conflict,
    Gone,
    LengthRequired,
    PreconditionFailed,
    RequestEntityTooLarge,
    RequestURITooLong,
    UnsupportedMediaType,
    RequestedRangeNotSatisfiable,
    ExpectationFailed,
    InternalServerError = 500,
    NotImplemented,
    BadGateway,
    ServiceUnavailable,
    GatewayTimeout,
    HTTPVersionNotSupported,
    NetworkAuthenticationRequired = 511,
  };

  // Advice from the server on how often to repeat a request.
  struct Backoff {
    static std::optional<Backoff> FromJson(const Json& a_response);
    std::optional<int32_t> m_pollingTimeOverrideMS;
    std::optional<bool> m_backoffOverloaded;
  };

  class Request : public TransactionPort::Request {
    QORV_TYPE(Request, Object)
   public:
    explicit Request(std::string a_url = {}, std::optional<WebForm> a_data = std::nullopt);
    ~Request() override;

    bool isDone() const override { return m_status > QVWWW::Status::Validating; }
    QVWWW::Status Status() const { return m_status; }
    const std::string& URL() const { return m_url; }
    const std::optional<WebForm>& FormData() const { return m_originalData; }
    bool Transactional() const { return !m_contactID.empty(); }
    bool LocalRequest() const;
    bool IsCached() const;  // the download cache contains this version

    // The response. Empty until it has arrived.
    const WebHeaders& responseHeaders() const;
    std::string text() const;  // empty unless the request was successful
    const std::string& bytes() const;
    const Json& json() const;  // null unless the content type is JSON and the body is an object
    const std::string& error() const;
    Ref<Texture> texture() const;
    Ref<Bundle> assetBundle() const;
    Ref<SoundClip> audioClip() const;
    int64_t bytesDownloaded() const;
    float progress() const;

    std::string ToString() const override;  // without tokens
    static std::string WithoutTokens(std::string a_text);
    void Dispose();

   private:
    friend class QVWWW;
    // Sends the request once. The token is added to the form, or to the URL if there is no form.
    static Routine Send(Ref<Request> a_self, std::string a_token);
    Routine ProbeSize(const WebHeaders& a_headers, const std::optional<WebForm>& a_form);
    bool CheckStall(double a_now);
    void CheckHTTPStatus(int32_t a_httpCode);
    void ReadStatus();
    void SetStatus(QVWWW::Status a_status);
    const WebRequest* Reply() const;

    std::string m_url;
    std::optional<WebForm> m_originalData;
    QVWWWOptions m_options;
    int32_t m_version = 0;  // version of a cached download; 0: no caching
    uint32_t m_crc = 0;
    std::string m_contactID;                     // empty for plain requests
    std::vector<std::string> m_parentRunnables;  // names of the routines that sent the request
    QVWWW::Status m_status = QVWWW::Status::Initialized;
    Ref<WebRequest> m_engineRequest;
    mutable std::optional<Json> m_json;
    // State of stall detection.
    double m_lastCheck = 0;
    bool m_isMonitored = false;
    uint32_t m_lastAmount = 0;
  };

  static Ref<Request> RequestContents(const std::string& a_url, std::optional<WebForm> a_postData = std::nullopt,
                                      QVWWWOptions a_options = {});
  static Ref<Request> RequestContentsFromCache(const std::string& a_url, int32_t a_version, uint32_t a_crc,
                                               QVWWWOptions a_options = {});
  // Sends a transaction for the account with this contact id. The request is Invalid if the id is empty.
  static Ref<Request> RequestContentsWithTransaction(const std::string& a_url, const std::string& a_contactId,
                                                     std::optional<WebForm> a_postData, QVWWWOptions a_options = {});
  // Needs no token. The response contains the first one.
  static Ref<Request> RequestLogin(const std::string& a_url, std::optional<WebForm> a_postData);
  // After an invalid token or an outdated client, all transactions fail until this is called.
  static void ResetToken();

  static Event<> InvalidTokenEvent;
  static Event<> DeviceBannedEvent;
  static Event<> ClientOutOfDateEvent;
  static Event<> DataOutOfDateEvent;
  static Event<> PlayerDataOutOfDateEvent;

  static void CheckClientVersion(bool a_notifyOnClientOutOfDate, bool a_notifyOnDataOutOfDate,
                                 std::function<void()> a_onClientOutOfDate, std::function<void()> a_onDataOutOfDate);
  static Routine CheckClientVersionCR(bool a_notifyOnClientOutOfDate, bool a_notifyOnDataOutOfDate,
                                      std::function<void()> a_onClientOutOfDate,
                                      std::function<void()> a_onDataOutOfDate);

  // Backoff advice for requests that are repeated by the routine with this name.
  static void TrackRecurringRequest(const std::string& a_requestName);
  static void RemoveRecurringRequest(const std::string& a_requestName);
  static std::optional<Backoff> RecurringRequestStatus(const std::string& a_requestName);

  static bool HeadersContainJson(const WebHeaders& a_headers);
  // Returns true if a response of a platform service has the status 0 or no status.
  static bool IsAccepted(const Json& a_reply);

  // Reads the settings "QVWWW.*". Must be called after each change.
  void RefreshSettings();
  float Timeout() const { return m_timeout; }

  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnCreateInstance() override;
  void OnFrame() override;
  void OnPaused(bool a_isPaused) override;

 private:
  static void RaiseGuarded(const Event<>& a_event);  // logs exceptions of listeners instead of throwing them
  static Ref<Request> SendRequest(Ref<Request> a_request, QVWWWOptions a_options);
  void DispatchRequest(Ref<Request> a_request);
  Routine SendRequestCR(Ref<Request> a_request);
  bool CheckConnection(Request& a_request);  // sets the request's status if it returns false
  void WaitForConnection(Request& a_request);
  void StoreBackoff(const Request& a_request);
  void ServiceChanged(ReachabilityStatus a_status);

  void MoveToTransactionQueue(Ref<Request> a_request);
  void ProcessQueue();
  Routine ProcessQueueCR();
  Routine SendTransactionCR(Ref<Request> a_request);
  Routine GetToken(std::string a_contactId);
  void HandleInvalidToken(Request& a_request, bool a_wasResumed);

  float m_timeout = 0;
  PreferredNetwork m_network = PreferredNetwork::Any;
  int32_t m_queueDepth = 0;
  bool m_queueHardLimited = false;

  bool m_appIsPaused = false;
  bool m_appWasResumed = false;
  bool m_retryOnInvalidToken = false;  // resumed, and no transaction has been answered since
  bool m_waitFirstCheck = true;
  bool m_processingQueue = false;
  SecureString m_transactionToken;
  bool m_tokenError = false;
  bool m_outOfDate = false;
  std::map<std::string, std::optional<Backoff>> m_backoffInformation;
  std::deque<Ref<Request>> m_transactionQueue;
  std::deque<Ref<Request>> m_requestQueue;     // sent in the next frame
  std::deque<Ref<Request>> m_connectionQueue;  // waiting for a connection
};
QORV_ENUM(QVWWW::Status)

}  // namespace qorv
