// Data from the attribution service about where the player has come from: who has invited him, and which link has
// started the game. Missing texts are empty.
#pragma once

#include <string>

#include "foundation/json/Json.h"

namespace qorv {

class AppsFlyerData {
 public:
  Json FullObject;

 protected:
  std::string Text(const char* a_key) const { return FullObject[a_key].AsText().value_or(""); }
  // Throws JsonError if the text is not a JSON object.
  static Json ParseObject(const std::string& a_rawData);
};

class AppsFlyerInstallData final : public AppsFlyerData {
 public:
  static AppsFlyerInstallData Parse(const std::string& a_rawData);

  std::string Status() const { return Text("af_status"); }
  std::string MediaSource() const { return Text("media_source"); }
  bool FromUserInvite() const { return MediaSource() == "af_app_invites"; }
  std::string Campaign() const { return Text("campaign"); }
  std::string Channel() const { return Text("af_channel"); }
  bool IsFirstLaunch() const;
  std::string CustomField1() const { return Text("af_sub1"); }  // the handle id of the inviting player
  std::string CustomField2() const { return Text("af_sub2"); }  // the id of the invitation
  std::string CustomField3() const { return Text("af_sub3"); }
  std::string CustomField4() const { return Text("af_sub4"); }
  std::string CustomField5() const { return Text("af_sub5"); }
};

class AppsFlyerLaunchData final : public AppsFlyerData {
 public:
  static AppsFlyerLaunchData Parse(const std::string& a_rawData);
  std::string DeepLinkLocation() const { return Text("af_dp"); }
};

}  // namespace qorv
