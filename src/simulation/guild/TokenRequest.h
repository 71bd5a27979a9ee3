// Members of a guild ask each other for tokens of a unit or tower that they own.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/ids/GUID.h"
#include "foundation/json/QorvTime.h"

namespace qorv {

class PurchaseInfo;
class TownData;

class TokenDonation final : public Object {
  QORV_TYPE(TokenDonation, Object)
 public:
  std::string m_playerID;  // who gave
  GUID m_requestID;
  int32_t m_amount = 0;
  QorvTime m_donationTime;
};

class TokenRequestData : public Object {
  QORV_TYPE(TokenRequestData, Object)
 public:
  TokenRequestData();
  ~TokenRequestData() override;

  const std::string& PlayerID() const { return m_playerID; }
  int32_t TemplateID() const { return m_templateID; }  // of the unit or tower
  int32_t Amount() const { return m_amount; }
  int32_t AmountReceived() const { return m_amountReceived; }
  const std::vector<Ref<TokenDonation>>& DonationRecord() const;
  bool Completed() const { return m_amountReceived >= m_amount; }
  int32_t DonationsRemaining() const { return std::max(m_amount - m_amountReceived, 0); }
  // Adds the tokens to the stock of the town; below 0 takes them away.
  virtual void ModifyTokenAmount(TownData& a_town, int32_t a_amount, PurchaseInfo* a_purchaseInfo, bool a_updateLedger);

 protected:
  std::string m_playerID;
  int32_t m_templateID = 0;
  int32_t m_amount = 0;
  int32_t m_amountReceived = 0;
  std::vector<Ref<TokenDonation>> m_donationRecord;
};

class CitizenTokenRequestData final : public TokenRequestData {
  QORV_TYPE(CitizenTokenRequestData, TokenRequestData)
 public:
};
class TowerTokenRequestData final : public TokenRequestData {
  QORV_TYPE(TowerTokenRequestData, TokenRequestData)
 public:
};

class TokenRequest final : public Object {
  QORV_TYPE(TokenRequest, Object)
 public:
  TokenRequest();
  ~TokenRequest() override;

  Ref<TokenRequestData> m_data;
  QorvTime m_expireTime;
  GUID m_id;
};

}  // namespace qorv
