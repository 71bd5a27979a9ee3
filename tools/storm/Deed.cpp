/*
 * Keeps one table with the name and the server calls of each deed, indexed by the enum's value.
 * Name and Calls look up a row by that index, and Named turns a row's position back into a deed. A
 * new deed therefore needs its row at the same place as in the enum.
 */
#include "Deed.h"

#include <algorithm>
#include <array>
#include <sstream>
#include <stdexcept>

namespace qorv {

namespace {

struct Row {
  const char* name;
  std::vector<const char*> calls;
};

// In the order of the enum.
const std::array<Row, 13>& Rows() {
  // Built once and kept until the program ends, so the spans that Calls returns stay valid.
  static const std::array<Row, 13> s_rows = {{
      {"money",
       {"verifyPurchase2", "RqCRC", "fulfillOrderV2", "RepPS", "ProcessBatch", "updateBalanceBatch", "LoadPlayerData"}},
      {"gold", {"RqCRC", "RepPS", "ProcessBatch", "updateBalanceBatch", "LoadPlayerData"}},
      {"dust", {"RqCRC", "RepPS", "ProcessBatch", "updateBalanceBatch"}},
      {"safe", {"RqCrCr", "RepPS", "ProcessBatch", "updateBalanceBatch"}},
      {"bundle", {"RqCRC", "RqCrStCr", "RqCrStCrPa", "RepPS", "ProcessBatch"}},
      {"tokens", {"RequestPurchasePvpStoreToken", "ProcessBatch", "updateBalanceBatch"}},
      {"crystal", {"RequestPurchaseDustStoreCrystalSlotItem", "ProcessBatch"}},
      {"meteor", {"RequestPurchaseDustStoreMeteorSlotItem", "ProcessBatch"}},
      {"mail", {"deleteMessage", "RqCRCG", "ProcessBatch"}},
      {"gift", {"collectPendingGifts", "RqCRCG", "ProcessBatch"}},
      {"ask", {"MakeTokenRequest", "UpdatePlayerGuildState", "ProcessBatch", "postMessage"}},
      {"give", {"UpdatePlayerGuildState", "ProcessBatch"}},
      {"idle", {"ProcessBatch"}},
  }};
  return s_rows;
}

}  // namespace

const char* Deeds::Name(Deed a_deed) {
  return Rows()[static_cast<size_t>(a_deed)].name;
}

std::span<const char* const> Deeds::Calls(Deed a_deed) {
  return Rows()[static_cast<size_t>(a_deed)].calls;
}

std::vector<Deed> Deeds::Named(const std::string& a_list) {
  std::vector<Deed> deeds;
  if (a_list.empty()) {
    // Idle must remain the last value, since the loop stops before it.
    for (int i = 0; i < static_cast<int>(Deed::Idle); ++i) deeds.push_back(static_cast<Deed>(i));
    return deeds;
  }
  std::istringstream names(a_list);
  // "money,gift" gives rows 0 and 9. Order and repeated names are kept; spaces are not trimmed, so
  // "money, gift" throws.
  for (std::string name; std::getline(names, name, ',');) {
    const auto row = std::ranges::find(Rows(), name, [](const Row& a_row) { return std::string(a_row.name); });
    if (row == Rows().end()) throw std::invalid_argument("unknown action " + name);
    deeds.push_back(static_cast<Deed>(row - Rows().begin()));
  }
  return deeds;
}

}  // namespace qorv
