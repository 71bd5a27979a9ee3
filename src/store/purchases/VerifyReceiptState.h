// The steps of a purchase that use the order service. The service verifies the receipt of the device's store and
// returns a reference for the purchase.
#pragma once

#include "store/purchases/IReceipt.h"
#include "store/purchases/ITransactionState.h"

namespace qorv {

class WebForm;

// Functions for requests to the order service.
struct OrderService {
  static constexpr int32_t c_pendingReceipt = 1114;  // the service has already received this receipt

  static std::string Url(const char* a_method);
  static WebForm Form(const IReceipt& a_receipt, const std::string& a_payer);
  // Returns an error message without access tokens, because it is sent to analytics.
  static std::string Unreadable(const std::string& a_reply);
};

class VerifyReceiptState : public ITransactionState {
 public:
  VerifyReceiptState(Ref<IReceipt> a_receipt, std::string a_transactionReferenceNumber)
      : m_receipt(std::move(a_receipt)), m_transactionReferenceNumber(std::move(a_transactionReferenceNumber)) {}

  bool MayTimeout() const override { return m_finalizing; }
  const std::string& TransactionRefNumber() const { return m_transactionReferenceNumber; }
  const std::string& Payer() const { return m_payer; }
  void Execute() override;

 protected:
  virtual Routine VerifyReceipt() { return AskServiceCR(this); }
  static Routine AskServiceCR(Ref<VerifyReceiptState> a_self);

  const Ref<IReceipt> m_receipt;
  std::string m_transactionReferenceNumber;
  std::string m_payer;  // the account that was used for the request
  bool m_finalizing = false;
};

// Verifies the receipt of a resumed purchase. If another account has made the purchase on this device, asks the player
// first.
class VerifyPendingReceiptState final : public VerifyReceiptState {
 public:
  VerifyPendingReceiptState(Ref<IReceipt> a_receipt, std::string a_transactionReferenceNumber, bool a_explicitRequest)
      : VerifyReceiptState(std::move(a_receipt), std::move(a_transactionReferenceNumber)),
        m_explicitRequest(a_explicitRequest) {}

 protected:
  Routine VerifyReceipt() override { return VerifyPendingCR(this); }

 private:
  static Routine VerifyPendingCR(Ref<VerifyPendingReceiptState> a_self);
  void AskPlayer();
  void PendingPromptResponse(bool a_accept);
  void Decline(int32_t a_code, const char* a_message);

  const bool m_explicitRequest;
};

// Finishes the purchase in the device's store and reports it to the order service.
class FinalizeAppStoreState final : public ITransactionState {
 public:
  // a_retry: the purchase was resumed.
  FinalizeAppStoreState(Ref<IReceipt> a_receipt, std::string a_transactionReferenceNumber, std::string a_payer,
                        bool a_retry, bool a_explicitRequest)
      : m_receipt(std::move(a_receipt)),
        m_transactionReferenceNumber(std::move(a_transactionReferenceNumber)),
        m_payer(std::move(a_payer)),
        m_retry(a_retry),
        m_explicitRequest(a_explicitRequest) {}

  bool MayTimeout() const override { return true; }
  void Execute() override;

 private:
  static Routine FulfillOrderCR(Ref<FinalizeAppStoreState> a_self);
  void OrderFilled(int32_t a_response);
  void LogEnd() const;

  const Ref<IReceipt> m_receipt;
  const std::string m_transactionReferenceNumber;
  const std::string m_payer;
  const bool m_retry;
  const bool m_explicitRequest;
};

}  // namespace qorv
