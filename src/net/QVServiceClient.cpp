#include "net/QVServiceClient.h"

#include "foundation/json/JsonRecords.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "serialization/json/JsonTypeAbstractorClient.h"
#include "simulation/NotBuilt.h"

namespace qorv {

QORV_DESCRIBE_ENUM(ErrorCodes) {
  QORV_MEMBERS(ErrorCodes, OK, JSONEncodeFail, BatchSaveStartFail, BatchLoadStartFail, DataLoadFail, HandleIDError,
               POILoadFail, ExhaustUnknownID, ExhaustCannotReset, ExhaustPriceMismatch, ExhaustNotExhausted,
               InsufficientFunds, BadParameters, NotSupported, DeclareBattleFail, BattleUpdateFail, InvalidArmy,
               LeaderboardFetchFail, LootRollFail, CrystalFail, ActionBatchFail, InvalidSafeState,
               SafeUnlockPriceMismatch, UnlockingSafeAlready, VersionedSaveFailed, UnknownError, CostMessageError,
               UnknownSKU, InvalidPurchase, UnknownMail, CloseFriendSlotsFull, AlreadyCloseFriend, InvalidCFInvite,
               CloseFriendsDisabled, EventsDisabled);
}
QORV_DESCRIBE(QVServiceClient::ServiceResponse) {
  type.Add("StatusCode", &Self::StatusCode);
  type.Add("StatusMessage", &Self::StatusMessage);
  type.Add("Data", &Self::Data);
}

bool QVServiceClient::Request(const std::string&, Form, std::function<void(const ServiceResponse*)>) {
  NotBuilt("QVServiceClient::Request");
}

const JsonOptions& QVServiceClient::SerializerSettings() {
  static const JsonOptions settings{.tags = JsonTypeTags::WhereNeeded,
                                    .findType = &JsonTypeAbstractorClient::BindToType};
  return settings;
}

std::string QVServiceClient::ToJson(const Value& a_obj) {
  // The server knows which class it gets; only nested objects may have to say theirs.
  if (a_obj.IsObject()) return qorv::ToJson(Ref<Object>(a_obj.GetObject()), SerializerSettings()).ToText();
  return qorv::ToJson(a_obj, SerializerSettings()).ToText();
}

bool QVServiceClient::ServiceResponse::Read(const TypeInfo& a_type, void* a_result) const {
  if (!Data || Data->empty()) return false;
  try {
    JsonRecords::Read(Json::Parse(*Data), a_type, a_result, SerializerSettings());
    return true;
  } catch (const std::exception&) {
    return false;
  }
}

std::optional<ErrorCodes> QVServiceClient::ServiceResponse::Error() const {
  int32_t number = 0;
  ErrorCodes code{};
  if (!Data) return std::nullopt;
  if (TryParse(*Data, number)) return static_cast<ErrorCodes>(number);
  if (Enum<ErrorCodes>::TryParse(*Data, code)) return code;
  return std::nullopt;
}

}  // namespace qorv
