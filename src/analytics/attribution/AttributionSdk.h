// The kit of the attribution service: it tells the service of installs and of what players reach, and learns from it
// who has invited them. This build has none. What stands in for it records the calls, and answers as the kit does: by
// messages to the scene object that the game names.
//
//   AttributionStandIn sdk;                   // in a test
//   sdk.conversionData = R"({"af_sub1": "baron", "af_sub2": "7"})";
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "foundation/Port.h"

namespace qorv {

class AttributionSdk : public PortOf<AttributionSdk> {
 public:
  using Values = std::vector<std::pair<std::string, std::string>>;

  virtual ~AttributionSdk() = default;

  virtual void SetCustomerUserID(const std::string& a_id) = 0;
  virtual void SetIsDebug(bool a_isDebug) = 0;
  virtual void SetKey(const std::string& a_key) = 0;
  virtual void SetOneLinkID(const std::string& a_id) = 0;
  virtual void SetAppID(const std::string& a_packageName) = 0;
  virtual void Start(const std::string& a_key) = 0;
  virtual void TrackRichEvent(const std::string& a_name, const Values& a_values) = 0;
  // Answered by "didReceiveConversionData" at the object of that name, and so on.
  virtual void LoadConversionData(const std::string& a_callbackObject) = 0;
  virtual void GenerateTrackingLink(const std::string& a_campaign, const std::string& a_channel,
                                    const Values& a_parameters) = 0;
  virtual std::string GetAttributionID() = 0;  // of this installation

  static AttributionSdk& None();
};

class AttributionStandIn final : public AttributionSdk {
 public:
  struct RichEvent {
    std::string name;
    Values values;
  };

  void SetCustomerUserID(const std::string& a_id) override { customerID = a_id; }
  void SetIsDebug(bool a_isDebug) override { isDebug = a_isDebug; }
  void SetKey(const std::string& a_key) override { key = a_key; }
  void SetOneLinkID(const std::string& a_id) override { oneLinkID = a_id; }
  void SetAppID(const std::string& a_packageName) override { appID = a_packageName; }
  void Start(const std::string& a_key) override;
  void TrackRichEvent(const std::string& a_name, const Values& a_values) override {
    events.push_back({a_name, a_values});
  }
  void LoadConversionData(const std::string& a_callbackObject) override;
  void GenerateTrackingLink(const std::string& a_campaign, const std::string& a_channel,
                            const Values& a_parameters) override;
  std::string GetAttributionID() override { return "desktop"; }

  std::string customerID;
  bool isDebug = false;
  std::string key;
  std::string oneLinkID;
  std::string appID;
  int starts = 0;
  std::vector<RichEvent> events;
  std::string conversionData;  // what the service knows of this installation; empty: it does not answer
  std::string launchData;      // of the link that has opened the game

 private:
  std::string m_callbackObject;
  const Installation m_installation{*this};
};

}  // namespace qorv
