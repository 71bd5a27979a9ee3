// The messages between client and server for requesting and donating tokens.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "simulation/guild/GuildError.h"
#include "simulation/guild/TokenRequest.h"

namespace qorv {

// --- Requests to the server ---

// Creates a token request for the player.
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

// --- Responses of the server ---

class TokenDonationResponse final : public Object {
  QORV_TYPE(TokenDonationResponse, Object)
 public:
  Ref<TokenRequestData> m_request;  // including the new donation
  int32_t m_tokensDonated = 0;      // subtracted from the donor's tokens
  QorvTime m_resetTime;             // when the donor's daily limit is reset
};

// Both are keyed by the id of the token request.
using CompletedTokenDonations = std::map<std::string, Ref<TokenDonationResponse>>;
using TokenDonationErrors = std::map<std::string, Ref<GuildError>>;

class BatchTokenDonateResponse final : public Object {
  QORV_TYPE(BatchTokenDonateResponse, Object)
 public:
  CompletedTokenDonations m_completedDonations;
  TokenDonationErrors m_donationErrors;
};

// --- Donations that the player has not received yet, part of PlayerGuildData ---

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
