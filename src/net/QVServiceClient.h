// Calls to the game server by the name of an API and of its method, with named arguments. Every reply has the same
// form: a status, a message, and a result that is JSON.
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

// What the game server says when it refuses a call.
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
  // The status of a reply.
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
  using Form = std::vector<std::pair<std::string, Value>>;  // the arguments, in their order; none is left out

  class ServiceResponse : public Object {
    QORV_TYPE(ServiceResponse, Object)
   public:
    ServiceResponse() = default;
    ServiceResponse(int32_t a_statusCode, std::optional<std::string> a_data)
        : StatusCode(a_statusCode), Data(std::move(a_data)) {}

    // The result as a T (a value, or a Ref to a class); T's default when it is missing or unreadable.
    template <class T>
    T Get() const {
      T result{};
      return Read(TypeOf<T>(), &result) ? result : T{};
    }
    // The entries of a list, each by itself: none for one that cannot be read.
    std::vector<Value> GetEach() const;
    qorv::Json Json() const;  // null when it is no object
    // By name or by number; none for anything else.
    std::optional<ErrorCodes> Error() const;

    int32_t StatusCode = 0;  // 0: done
    std::string StatusMessage;
    std::optional<std::string> Data;

   private:
    bool Read(const TypeInfo& a_type, void* a_result) const;
  };

  // A call on its way; can be awaited.
  class ServiceRequest : public WaitObject {
   public:
    bool Waits() override { return !isDone; }
    template <class T>
    T Get() const {
      return Response ? Response->Get<T>() : T{};
    }

    bool isDone = false;
    Ref<ServiceResponse> Response;  // none for an unusable reply

   private:
    friend class QVServiceClient;
    std::string m_url;
    WebForm m_form;
    bool m_internal = false;  // to the entry of the customer service
  };

  // Straight to the server, past the queue of requests. A server that asks for the account's token gets the call again
  // with it. None when no request can be built; throws for an argument that cannot be written.
  static Ref<ServiceRequest> Request(const std::string& a_relativeServiceURL, Form a_form);
  static Ref<ServiceRequest> RequestInternal(const std::string& a_relativeServiceURL, Form a_form);
  // False when no request can be built; the callback is not called then. An answer that comes once another account has
  // signed in counts as none; whoever awaits the request gets it all the same.
  using Callback = std::function<void(const ServiceResponse*)>;
  static bool Request(const std::string& a_relativeServiceURL, Form a_form, Callback a_onDone);
  static bool RequestInternal(const std::string& a_relativeServiceURL, Form a_form, Callback a_onDone);

  // Nobody waits for the call with this "RequestID" any more. The server hears of it with the next one: should the call
  // reach it only then, it changes nothing behind the client's back.
  static void GiveUp(const std::string& a_requestID);

  // A server that asks for the token and keeps silent gets more and more time. This begins anew.
  static void ResetTimeout();

  static std::string GetServiceBaseURL(bool a_internal);  // empty while there is no configuration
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

// What most callers do with a reply: its result, or the default. A server that finds the client outdated makes it look
// at the list of versions.
struct ClientAPI {
  template <class T>
  static T ValidateResponse(const QVServiceClient::ServiceResponse* a_response) {
    return IsValid(a_response) ? a_response->Get<T>() : T{};
  }

 private:
  static bool IsValid(const QVServiceClient::ServiceResponse* a_response);
};

}  // namespace qorv
