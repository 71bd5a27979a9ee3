// How requests for tokens and gifts travel between client and server.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "simulation/guild/GuildError.h"
#include "simulation/guild/TokenRequest.h"

namespace qorv {

// --- To the server ---

// A new request of the player.
class TokenRequestMessage final : public Object {
  QORV_TYPE(TokenRequestMessage, Object)
 public:
  TokenRequestMessage() = default;
  explicit TokenRequestMessage(Ref<TokenRequestData> a_data) : m_data(std::move(a_data)) {}
  Ref<TokenRequestData> m_data;
};

class TokenDonationRequest final : public Object {
  QORV_TYPE(TokenDonationRequest, Object)
 public:
  TokenDonationRequest() = default;
  TokenDonationRequest(GUID a_requestID, int32_t a_amount) : m_requestID(std::move(a_requestID)), m_amount(a_amount) {}
  GUID m_requestID;
  int32_t m_amount = 0;
};

class BatchTokenDonateMessage final : public Object {
  QORV_TYPE(BatchTokenDonateMessage, Object)
 public:
  std::vector<Ref<TokenDonationRequest>> m_donateList;
};

// --- From the server ---

class TokenDonationResponse final : public Object {
  QORV_TYPE(TokenDonationResponse, Object)
 public:
  Ref<TokenRequestData> m_request;  // with the gift
  int32_t m_tokensDonated = 0;      // taken from the donor
  QorvTime m_resetTime;             // the end of his day of giving
};

// Both by the ids of the requests.
using CompletedTokenDonations = std::map<std::string, Ref<TokenDonationResponse>>;
using TokenDonationErrors = std::map<std::string, Ref<GuildError>>;

class BatchTokenDonateResponse final : public Object {
  QORV_TYPE(BatchTokenDonateResponse, Object)
 public:
  CompletedTokenDonations m_completedDonations;
  TokenDonationErrors m_donationErrors;
};

// --- Gifts that have not arrived yet, in the player's guild data ---

class PendingTokenDonation : public Object {
  QORV_TYPE(PendingTokenDonation, Object)
 public:
  int32_t TemplateID = 0;  // of the unit or tower
  int32_t Amount = 0;
  GUID ID;

 protected:
  PendingTokenDonation() = default;
  PendingTokenDonation(int32_t a_templateID, int32_t a_amount) : TemplateID(a_templateID), Amount(a_amount) {
    ID.GenerateID();
  }
};
class PendingCitizenTokenDonation final : public PendingTokenDonation {
  QORV_TYPE(PendingCitizenTokenDonation, PendingTokenDonation)
 public:
  PendingCitizenTokenDonation() = default;
  PendingCitizenTokenDonation(int32_t a_templateID, int32_t a_amount) : PendingTokenDonation(a_templateID, a_amount) {}
};
class PendingTowerTokenDonation final : public PendingTokenDonation {
  QORV_TYPE(PendingTowerTokenDonation, PendingTokenDonation)
 public:
  PendingTowerTokenDonation() = default;
  PendingTowerTokenDonation(int32_t a_templateID, int32_t a_amount) : PendingTokenDonation(a_templateID, a_amount) {}
};

}  // namespace qorv
