// Requests of guild members for tokens of a unit or tower that they own. A request also lists the donations it has
// received.
#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/ids/GUID.h"
#include "foundation/json/QorvTime.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CitizenData;
class DefenseTowerUnitData;
class LogSubSystem;
class PendingTokenDonation;
class PurchaseInfo;
class TownData;

class TokenDonation final : public Object {
  QORV_TYPE(TokenDonation, Object)
 public:
  Ref<TokenDonation> Clone() const { return New<TokenDonation>(*this); }

  std::string m_playerID;  // the donor
  GUID m_requestID;
  int32_t m_amount = 0;
  QorvTime m_donationTime;
};

class TokenRequestData : public Object {
  QORV_TYPE(TokenRequestData, Object)
 public:
  ~TokenRequestData() override;

  const std::string& PlayerID() const { return m_playerID; }
  int32_t TemplateID() const { return m_templateID; }  // of the unit or tower
  int32_t Amount() const { return m_amount; }
  int32_t AmountReceived() const { return m_amountReceived; }
  const std::vector<Ref<TokenDonation>>& DonationRecord() const { return m_donationRecord; }
  bool Completed() const { return m_amountReceived >= m_amount; }
  int32_t DonationsRemaining() const { return std::max(m_amount - m_amountReceived, 0); }
  // Adds the donation to the record only. The server updates m_amountReceived.
  void RecordDonation(Ref<TokenDonation> a_donation);
  int32_t GetAmountDonatedByPlayer(const std::string& a_playerID) const;

  // --- Properties of the target. NONE, GENERIC or empty if its template does not exist ---
  virtual Enums::RARITY Rarity() const = 0;
  virtual Enums::FACTION Faction() const = 0;
  virtual std::string TokenTypeDisplayName() const = 0;
  virtual std::string Identifier() const = 0;  // the debug name of the template
  virtual std::string TokenResourceID() const = 0;
  virtual std::string TokenDisplayName() const = 0;

  // --- Queries and changes of a town ---
  virtual bool HasUnlockedTarget(const TownData& a_town) const = 0;
  virtual bool IsTargetMaxLevel(const TownData& a_town) const = 0;
  virtual int32_t GetTokensAvailableForDonation(const TownData& a_town) const = 0;
  // Adds tokens of the target to the town, or removes them if a_amount is negative. Has no effect if the town does not
  // have the target.
  virtual void ModifyTokenAmount(TownData& a_town, int32_t a_amount, PurchaseInfo* a_purchaseInfo,
                                 bool a_updateLedger) = 0;

  virtual Ref<TokenRequestData> Clone() const = 0;
  virtual Ref<PendingTokenDonation> CreatePendingDonation(int32_t a_amount) const = 0;

 protected:
  TokenRequestData();
  TokenRequestData(int32_t a_templateID, int32_t a_amount, std::string a_playerID);
  TokenRequestData(const TokenRequestData& a_other);  // copies the donations, too

  std::string m_playerID;
  int32_t m_templateID = 0;
  int32_t m_amount = 0;
  int32_t m_amountReceived = 0;
  std::vector<Ref<TokenDonation>> m_donationRecord;
};

class CitizenTokenRequestData : public TokenRequestData {
  QORV_TYPE(CitizenTokenRequestData, TokenRequestData)
 public:
  static LogSubSystem& SubSys;

  CitizenTokenRequestData() = default;
  CitizenTokenRequestData(const CitizenData& a_citizen, int32_t a_amount, std::string a_playerID);

  Enums::RARITY Rarity() const override;
  Enums::FACTION Faction() const override;
  std::string TokenTypeDisplayName() const override { return "Citizen"; }
  std::string Identifier() const override;
  std::string TokenResourceID() const override;
  std::string TokenDisplayName() const override;
  bool HasUnlockedTarget(const TownData& a_town) const override;
  bool IsTargetMaxLevel(const TownData& a_town) const override;
  int32_t GetTokensAvailableForDonation(const TownData& a_town) const override;
  void ModifyTokenAmount(TownData& a_town, int32_t a_amount, PurchaseInfo* a_purchaseInfo,
                         bool a_updateLedger) override;
  Ref<TokenRequestData> Clone() const override;
  Ref<PendingTokenDonation> CreatePendingDonation(int32_t a_amount) const override;
};

class TowerTokenRequestData final : public TokenRequestData {
  QORV_TYPE(TowerTokenRequestData, TokenRequestData)
 public:
  static LogSubSystem& SubSys;

  TowerTokenRequestData() = default;
  TowerTokenRequestData(const DefenseTowerUnitData& a_tower, int32_t a_amount, std::string a_playerID);

  Enums::RARITY Rarity() const override;
  Enums::FACTION Faction() const override;
  std::string TokenTypeDisplayName() const override { return "Tower"; }
  std::string Identifier() const override;
  std::string TokenResourceID() const override;
  std::string TokenDisplayName() const override;
  bool HasUnlockedTarget(const TownData& a_town) const override;
  bool IsTargetMaxLevel(const TownData& a_town) const override;
  int32_t GetTokensAvailableForDonation(const TownData& a_town) const override;
  void ModifyTokenAmount(TownData& a_town, int32_t a_amount, PurchaseInfo* a_purchaseInfo,
                         bool a_updateLedger) override;
  Ref<TokenRequestData> Clone() const override;
  Ref<PendingTokenDonation> CreatePendingDonation(int32_t a_amount) const override;
};

// A token request with its id and expiry time, as stored in the guild.
class TokenRequest final : public Object {
  QORV_TYPE(TokenRequest, Object)
 public:
  TokenRequest();
  ~TokenRequest() override;

  int32_t DonationsRemaining() const { return m_data ? m_data->DonationsRemaining() : 0; }
  bool IsCompleted() const;  // also true if the request has expired

  Ref<TokenRequestData> m_data;
  QorvTime m_expireTime;
  GUID m_id;
};

}  // namespace qorv
