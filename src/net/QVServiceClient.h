// Calls methods of the game server with named arguments. Every response contains a status code, a message and a JSON
// result.
//
//   QVServiceClient::Request("Store/Load", {{"id", 5}}, [](const auto* a_response) { ... });
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/net/WebForm.h"
#include "engine/routines/Routine.h"
#include "foundation/json/Json.h"
#include "foundation/types/TypeOf.h"
#include "foundation/types/Value.h"

namespace qorv {

struct JsonOptions;

// Reasons for which the game server refuses a request.
enum class ErrorCodes : int32_t {
  OK,
  JSONEncodeFail,
  BatchSaveStartFail,
  BatchLoadStartFail,
  DataLoadFail,
  HandleIDError,
  POILoadFail,
  ExhaustUnknownID,
  ExhaustCannotReset,
  ExhaustPriceMismatch,
  ExhaustNotExhausted,
  InsufficientFunds,
  BadParameters,
  NotSupported,
  DeclareBattleFail,
  BattleUpdateFail,
  InvalidArmy,
  LeaderboardFetchFail,
  LootRollFail,
  CrystalFail,
  ActionBatchFail,
  InvalidSafeState,
  SafeUnlockPriceMismatch,
  UnlockingSafeAlready,
  VersionedSaveFailed,
  UnknownError,
  CostMessageError,
  UnknownSKU,
  InvalidPurchase,
  UnknownMail,
  CloseFriendSlotsFull,
  AlreadyCloseFriend,
  InvalidCFInvite,
  CloseFriendsDisabled,
  EventsDisabled,
};
QORV_ENUM(ErrorCodes)

class QVServiceClient {
 public:
  // Values of ServiceResponse::StatusCode.
  enum WebResponseCodes : int32_t {
    OK,
    ERROR,
    EXCEPTION,
    AUTH_FAILED,
    SERVICE_UNLOADED,
    NO_HOST,
    MISSING_SERVICE_NAME,
    INVALID_SERVICE,
    OUT_OF_DATE,
    TOKEN_REQUIRED = 25,
  };
  // Arguments in the order in which they are sent; null values are omitted.
  using Form = std::vector<std::pair<std::string, Value>>;

  class ServiceResponse : public Object {
    QORV_TYPE(ServiceResponse, Object)
   public:
    ServiceResponse() = default;
    ServiceResponse(int32_t a_statusCode, std::optional<std::string> a_data)
        : StatusCode(a_statusCode), Data(std::move(a_data)) {}

    // Returns the result as a T (a plain value, or a Ref to a class), or a default-constructed T if it is missing or
    // invalid.
    template <class T>
    T Get() const {
      T result{};
      return Read(TypeOf<T>(), &result) ? result : T{};
    }
    // Returns the entries of a list. Entries that cannot be deserialized are empty.
    std::vector<Value> GetEach() const;
    qorv::Json Json() const;  // null if the result is not an object
    // Returns false if the server was unable to process the request, for example because it is restarting. Such a
    // response is no decision: the same request may succeed later.
    bool IsProcessed() const { return StatusCode < EXCEPTION || StatusCode > OUT_OF_DATE; }
    // Accepts the name or the number of an error code. Returns std::nullopt for all other results.
    std::optional<ErrorCodes> Error() const;

    int32_t StatusCode = 0;  // 0: success
    std::string StatusMessage;
    std::optional<std::string> Data;

   private:
    bool Read(const TypeInfo& a_type, void* a_result) const;
  };

  // A request in progress. Can be awaited.
  class ServiceRequest : public WaitObject {
   public:
    bool Waits() override { return !isDone; }
    template <class T>
    T Get() const {
      return Response ? Response->Get<T>() : T{};
    }

    bool isDone = false;
    Ref<ServiceResponse> Response;  // null if there is no valid response

   private:
    friend class QVServiceClient;
    std::string m_url;
    WebForm m_form;
    bool m_internal = false;  // uses the address for customer service
  };

  // Sends the request immediately, bypassing the queue of ServerActionManager. If the server requires a token, the
  // request is repeated with one. Returns null if the request cannot be built. Throws if an argument cannot be
  // serialized.
  static Ref<ServiceRequest> Request(const std::string& a_relativeServiceURL, Form a_form);
  static Ref<ServiceRequest> RequestInternal(const std::string& a_relativeServiceURL, Form a_form);
  // Returns false if the request cannot be built; a_onDone is not called in that case. a_onDone gets null if there is
  // no valid response, or if another account has signed in since the request. The overloads above do not check the
  // account.
  using Callback = std::function<void(const ServiceResponse*)>;
  static bool Request(const std::string& a_relativeServiceURL, Form a_form, Callback a_onDone);
  static bool RequestInternal(const std::string& a_relativeServiceURL, Form a_form, Callback a_onDone);

  // Marks the request with this "RequestID" as abandoned. The next request reports the id to the server, which then
  // ignores the abandoned request if it arrives late.
  static void AddAbandonedRequest(const std::string& a_requestID);

  // Resets the timeout of requests with a token. It doubles each time such a request times out, up to three times, and
  // halves with each that does not.
  static void ResetTimeout();

  static std::string GetServiceBaseURL(bool a_internal);  // empty until the configuration is loaded
  static std::string GetServiceURL(const std::string& a_service, const std::string& a_resource,
                                   const std::string& a_version);

  static const JsonOptions& SerializerSettings();
  static std::string ToJson(const Value& a_obj);

 private:
  static Ref<ServiceRequest> Start(const std::string& a_relativeServiceURL, Form a_form, bool a_internal);
  static bool Start(const std::string& a_relativeServiceURL, Form a_form, bool a_internal, Callback a_onDone,
                    const std::string& a_name);
  static Routine ReadyCheck(Ref<ServiceRequest> a_request);
  static WebForm Encode(const Form& a_form);
};

// Returns the result of a successful response, otherwise a default-constructed T. Starts a version check if the server
// reports that the client is out of date.
struct ClientAPI {
  template <class T>
  static T ValidateResponse(const QVServiceClient::ServiceResponse* a_response) {
    return IsValid(a_response) ? a_response->Get<T>() : T{};
  }

 private:
  static bool IsValid(const QVServiceClient::ServiceResponse* a_response);
};

}  // namespace qorv
