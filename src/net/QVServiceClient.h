// Calls to the game server by the name of an API and of its method, with named arguments. Every reply has the same
// form: a status, a message, and a result that is JSON.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "foundation/Ref.h"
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
    // By name or by number; none for anything else.
    std::optional<ErrorCodes> Error() const;

    int32_t StatusCode = 0;  // 0: done
    std::string StatusMessage;
    std::optional<std::string> Data;

   private:
    bool Read(const TypeInfo& a_type, void* a_result) const;
  };

  // Straight to the server, past the queue of requests. The callback gets none for an unusable reply; it is not called
  // when this is false, because no request could be built.
  static bool Request(const std::string& a_relativeServiceURL, Form a_form,
                      std::function<void(const ServiceResponse*)> a_onDone);

  static const JsonOptions& SerializerSettings();
  static std::string ToJson(const Value& a_obj);
};

}  // namespace qorv
