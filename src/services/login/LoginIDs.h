// The ids of the account that is signed in, kept in the preferences. Nearly every request to a service carries the
// contact id.
#pragma once

#include <optional>
#include <string>

namespace qorv {

class Json;

struct LoginIDs {
  // In place of a contact id: at the next start the player begins anew.
  static constexpr const char* RESET = "RESET";

  // Empty without an account.
  static std::string CID();
  static std::string PID();
  static std::string SupportID();
  // Written only when it is another one; none differs from an empty one.
  static void SetCID(std::optional<std::string> a_cid);
  // What the next start begins with, until the id is set again; this run goes on with its own.
  static void StoreCID(const std::string& a_cid);
  static void SetPID(std::optional<std::string> a_pid);
  static void SetSupportID(std::optional<std::string> a_supportID);
  // From a reply of the account service, with what it tells beside the ids. What it leaves out stays.
  static void SetAll(const Json& a_reply);

  // Lets the model read them.
  static void Install();
};

}  // namespace qorv
