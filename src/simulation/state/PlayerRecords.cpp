#include "simulation/state/PlayerRecords.h"

#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"

namespace qorv {

QORV_DESCRIBE(AnalyticsData) {}
QORV_DESCRIBE(PlayerGuildData) {}
QORV_DESCRIBE(PlayerGuildSafe) {}
QORV_DESCRIBE(PlayerTokenGiftingData) {
  type.Add("m_totalTokensGifted", &Self::m_totalTokensGifted);
  type.Add("m_totalTokensGiftedToday", &Self::m_totalTokensGiftedToday);
  type.Add("m_nextTokenGiftingResetTime", &Self::m_nextTokenGiftingResetTime);
  type.Add("m_nextTotalTokensGiftedResetTime", &Self::m_nextTotalTokensGiftedResetTime);
  type.Add("m_currentTokenRequest", &Self::m_currentTokenRequest);
}
QORV_DESCRIBE(PurchaseStorageData) {}
QORV_DESCRIBE(OfferPurchaseRecord) {
  type.Add("m_sku", &Self::m_sku);
  type.Add("m_expireTime", &Self::m_expireTime);
}
QORV_DESCRIBE(OfferPurchaseData) {
  type.Add("m_purchaseRecord", &Self::m_purchaseRecord);
}

// What only others read is passed over.
static void PassOver(QSJsonReader& a_reader) {
  a_reader.ProcessObject([](QSJsonReader&, const std::string&) {});
}
AnalyticsData::AnalyticsData(QSJsonReader& a_reader) {
  PassOver(a_reader);
}
PlayerGuildData::PlayerGuildData(QSJsonReader& a_reader) {
  PassOver(a_reader);
}
PurchaseStorageData::PurchaseStorageData(QSJsonReader& a_reader) {
  PassOver(a_reader);
}

PlayerTokenGiftingData::PlayerTokenGiftingData(QSJsonReader& a_reader) {
  a_reader.ProcessObject([this](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "m_totalTokensGifted") m_totalTokensGifted = a_reader.ValueAsInt();
    if (a_name == "m_totalTokensGiftedToday") m_totalTokensGiftedToday = a_reader.ValueAsInt();
    if (a_name == "m_nextTokenGiftingResetTime") m_nextTokenGiftingResetTime = a_reader.ValueAsQorvTime();
    if (a_name == "m_nextTotalTokensGiftedResetTime") m_nextTotalTokensGiftedResetTime = a_reader.ValueAsQorvTime();
    if (a_name == "m_currentTokenRequest") m_currentTokenRequest = a_reader.ValueAsString();
  });
}

OfferPurchaseRecord::OfferPurchaseRecord(QSJsonReader& a_reader) {
  a_reader.ProcessObject([this](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "m_sku") m_sku = a_reader.ValueAsString();
    if (a_name == "m_expireTime") m_expireTime = a_reader.ValueAsString();
  });
}

OfferPurchaseData::OfferPurchaseData(QSJsonReader& a_reader) {
  a_reader.ProcessObject([this](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "m_purchaseRecord") m_purchaseRecord = a_reader.ReadList<OfferPurchaseRecord>();
  });
}

}  // namespace qorv
