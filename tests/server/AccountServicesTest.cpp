// The server's sign-in, account links and player names.
#include "foundation/files/Database.h"
#include "foundation/files/Folders.h"
#include "tests/server/TestServices.h"

namespace qorv {
namespace {

using AccountServicesTest = TestServices;

// Ends in "=", so the encoded JSON must follow directly. Its leading "&" lets it be appended to a
// device id or to ByCid().
constexpr char c_network[] = "&authenticator=GOOGLE&authenticatorCredentials=";

// An account belongs to one player at a time: a second player is refused until the first one
// removes the link.
TEST_F(AccountServicesTest, SignsInWithLinkedAccountFromAnyDevice) {
  const Account one = SignIn("one");
  const Account two = SignIn("two");
  const std::string credentials = c_network + Listener::Encode(R"({"accountId":"anna|secret"})");
  const Json added = Platform("AuthService/addAuthenticator", one.ByCid() + credentials);
  EXPECT_EQ(added["status"].AsInt(), 0);
  EXPECT_EQ(added["authenticators"][0]["authenticator"].AsText(), "2");
  EXPECT_EQ(added.ToText().find("secret"), std::string::npos);  // other players can read this record
  // The same credentials that just succeeded for the first player are refused with 1023 while that
  // link exists.
  EXPECT_EQ(Platform("AuthService/addAuthenticator", two.ByCid() + credentials)["status"].AsInt(), 1023);

  // No player was created for device "third", so only the linked account can lead to the first
  // player. The flag firstLogin comes back as text, not as a boolean.
  const Json there = Platform("AuthService/loginV2", "deviceId=third" + credentials);
  EXPECT_EQ(there["cid"].AsText(), one.cid);
  EXPECT_EQ(there["firstLogin"].AsText(), "false");
  const std::string account = added["authenticators"][0]["accountId"].AsText().value_or("");
  EXPECT_EQ(Platform("AuthService/listConnectedAuthenticators", one.ByCid())["authenticators"]["2"].AsText(), account);

  // Removing names only the network, without credentials. The account is then free, and the second
  // player can take it while keeping his own cid.
  Platform("AuthService/removeAuthenticator", one.ByCid() + "&authenticator=GOOGLE");
  EXPECT_EQ(Platform("AuthService/replaceAuthenticator", two.ByCid() + credentials)["cid"].AsText(), two.cid);
}

// A player who cancels the switch must find his own town again.
TEST_F(AccountServicesTest, KeepsDevicePlayerAfterSignInElsewhere) {
  const std::string anna = c_network + Listener::Encode(R"({"accountId":"anna|1"})");
  const Account one = SignIn("one");
  const Account two = SignIn("two");
  Platform("AuthService/addAuthenticator", one.ByCid() + anna);
  // Signing in with the account answers with its player but must not rebind the device. The plain
  // sign-in that follows still finds the second player.
  EXPECT_EQ(Platform("AuthService/loginV2", "deviceId=two" + anna)["cid"].AsText(), one.cid);
  EXPECT_EQ(SignIn("two").cid, two.cid);

  // If the account was unlinked on another device, this one still keeps its player.
  Platform("AuthService/removeAuthenticator", one.ByCid() + "&authenticator=GOOGLE");
  // The account is linked to nobody now, so the device and the cid sent along decide. Both belong
  // to the first player.
  EXPECT_EQ(Platform("AuthService/loginV2", "deviceId=one&" + one.ByCid() + anna)["cid"].AsText(), one.cid);
}

// A contact id is no proof of access. The account stays free, so that its player can link it again.
TEST_F(AccountServicesTest, RejectsUnlinkedAccountWithIdOfOtherPlayer) {
  const std::string anna = c_network + Listener::Encode(R"({"accountId":"anna|1"})");
  const Account one = SignIn("one");
  SignIn("two");
  // Device "two" already has a player of its own and "new" has none. Neither may enter with the
  // first player's cid.
  for (const std::string device : {"two", "new"}) {
    const std::string id = "deviceId=" + device;
    EXPECT_EQ(Platform("AuthService/loginV2", id + "&" + one.ByCid() + anna)["status"].AsInt(), 1027) << device;
  }
  // This succeeds only if the refused logins above did not link the account to some other player.
  EXPECT_EQ(Platform("AuthService/addAuthenticator", one.ByCid() + anna)["cid"].AsText(), one.cid);
}

// Both players have linked an account; afterwards both accounts lead to the first player's town.
TEST_F(AccountServicesTest, MovesLinkedAccountsByCode) {
  const std::string anna = c_network + Listener::Encode(R"({"accountId":"anna|1"})");
  const std::string ben = c_network + Listener::Encode(R"({"accountId":"ben|1"})");
  const Account one = SignIn("one");
  const Account two = SignIn("two");
  Platform("AuthService/addAuthenticator", one.ByCid() + anna);
  Platform("AuthService/addAuthenticator", two.ByCid() + ben);
  // The player who requests the code is the one who stays; the one who enters it gives up his own
  // town.
  const Json prepared = Platform("AuthService/prepareAccountLink", one.ByCid() + "&codeLength=16");
  Platform("AuthService/createAccountLink", two.ByCid() + "&code=" + prepared["code"].AsText().value_or(""));
  for (const std::string& who : {anna, ben}) {
    EXPECT_EQ(Platform("AuthService/loginV2", "deviceId=two" + who)["cid"].AsText(), one.cid);
  }
}

// The phone and the tablet share a town.
TEST_F(AccountServicesTest, MovesOnlyCallingDeviceByCode) {
  const std::string anna = c_network + Listener::Encode(R"({"accountId":"anna|1"})");
  const Account town = SignIn("phone");
  const Account other = SignIn("other");
  Platform("AuthService/addAuthenticator", town.ByCid() + anna);
  // Requests a fresh code on each call. The device that enters it moves to a_player.
  const auto newCode = [&](const Account& a_player) {
    const Json prepared = Platform("AuthService/prepareAccountLink", a_player.ByCid() + "&codeLength=16");
    return "&code=" + prepared["code"].AsText().value_or("");
  };
  // The cid is the town's in every call, so differing results for the same code come from the
  // device alone.
  const auto enter = [&](const std::string& a_code, const std::string& a_device) {
    return Platform("AuthService/createAccountLink", town.ByCid() + a_code, a_device)["status"].AsInt();
  };
  // The tablet starts with its own player and joins the town by code. After the two sign-ins, both
  // devices use the same player.
  Platform("AuthService/createAccountLink", SignIn("tablet").ByCid() + newCode(town));
  SignIn("tablet");
  SignIn("phone");
  const std::string code = newCode(other);
  EXPECT_EQ(enter(code, "tablet"), 0);
  EXPECT_EQ(enter(code, "tablet"), 0);  // the client repeats the call after a lost response
  // A used code is answered with success again only for the device that used it. The phone sends
  // the same cid and is refused.
  EXPECT_EQ(enter(code, "phone"), 1);
  EXPECT_EQ(SignIn("tablet").cid, other.cid);
  EXPECT_EQ(SignIn("phone").cid, town.cid);
  // The account stays with the town because the phone still uses it. This login also puts the
  // device "new" on the town, which matters at the end of the test.
  EXPECT_EQ(Platform("AuthService/loginV2", "deviceId=new" + anna)["cid"].AsText(), town.cid);

  // The tablet returns to the town with another code. Its earlier code must not count as a
  // repeated call any more, or it would report a move that does not happen.
  Platform("AuthService/createAccountLink", other.ByCid() + newCode(town), "tablet");
  EXPECT_EQ(enter(code, "tablet"), 1);

  // The new device still uses the town.
  EXPECT_EQ(enter(newCode(other), "phone"), 0);
  EXPECT_EQ(SignIn("phone").cid, other.cid);
  // The phone has left as well, but the account does not follow it, since "new" signed in to the
  // town with it.
  EXPECT_EQ(Platform("AuthService/loginV2", "deviceId=new" + anna)["cid"].AsText(), town.cid);
}

// Each device of the player has its own token.
TEST_F(AccountServicesTest, AcceptsEachTokenOnce) {
  const Account player = SignIn("one");
  const auto newToken = [&] {
    return "&token=" + Platform("AuthService/getToken", player.ByCid())["result"].AsText().value_or("");
  };
  const auto status = [&](const std::string& a_token) {
    return Platform("AuthService/getMyAvatarInfo", player.ByCid() + a_token)["status"].AsInt();
  };
  // Both tokens are requested before either is used, so the second request must not invalidate the
  // first token.
  const std::string phone = newToken();
  const std::string tablet = newToken();
  EXPECT_EQ(status(phone), 0);
  EXPECT_EQ(status(phone), 207);
  EXPECT_EQ(status(tablet), 0);
}

// Clients check their version when they need to request a token.
TEST_F(AccountServicesTest, WithholdsTokensAfterUpdate) {
  const Account player = SignIn("one");
  const auto newToken = [&] {
    return Platform("AuthService/getToken", player.ByCid())["result"].AsText().value_or("");
  };
  const auto use = [&](const std::string& a_token) {
    // The reply carries a token for the next call. The checks below look at whether this field is
    // filled or null.
    return Platform("AuthService/getMyAvatarInfo", player.ByCid() + "&token=" + a_token);
  };
  for (const bool isStored : {true, false}) {  // older servers did not store their version
    // Requested before the restart, so that the test can show that a token from before the update
    // is refused with 207.
    const std::string old = newToken();
    server.Kill();
    Database state(Folders::Files() + "/server/server.db");
    if (isStored) state.Execute("update notes set text = '{\"name\": \"0.9\"}' where kind = 'version'");
    if (!isStored) state.Execute("delete from notes where kind = 'version'");
    server.Start();
    EXPECT_EQ(use(old)["status"].AsInt(), 207) << isStored;
    EXPECT_TRUE(use(newToken())["token"].IsNull()) << isStored;
    // This restart changes nothing in the database. Tokens must still be withheld, so the waiting
    // period has to survive a restart.
    server.Kill();
    server.Start();
    EXPECT_TRUE(use(newToken())["token"].IsNull()) << "after another restart";
    // After 15 * 60 = 900 seconds replies carry tokens again, which also gives the second pass of
    // the loop a normal start.
    server.Forward(15 * 60);
    EXPECT_TRUE(use(newToken())["token"].IsText());
  }
}

// An older server did not store which devices use the town with a linked account.
TEST_F(AccountServicesTest, KeepsLinkedAccountsOfOlderServer) {
  const std::string anna = c_network + Listener::Encode(R"({"accountId":"anna|1"})");
  const Account town = SignIn("phone");
  Platform("AuthService/addAuthenticator", town.ByCid() + anna);
  Platform("AuthService/loginV2", "deviceId=tablet" + anna);
  server.Kill();
  // The temporary Database object is gone at the end of this statement, before the server starts
  // and opens the file again.
  Database(Folders::Files() + "/server/server.db").Execute("drop table logins");
  server.Start();

  const Account other = SignIn("other");
  const Json prepared = Platform("AuthService/prepareAccountLink", other.ByCid() + "&codeLength=16");
  const std::string code = "&code=" + prepared["code"].AsText().value_or("");
  // With the table gone, the server does not know which devices use the town, so it refuses the
  // move. The refusal must not use up the code: it works once the phone has signed in.
  EXPECT_EQ(Platform("AuthService/createAccountLink", town.ByCid() + code)["status"].AsInt(), 1);
  SignIn("phone");
  EXPECT_EQ(Platform("AuthService/createAccountLink", town.ByCid() + code)["cid"].AsText(), other.cid);
  EXPECT_EQ(SignIn("phone").cid, other.cid);
  // The tablet has not signed in since the table was dropped. The account must still lead to the
  // town and not follow the phone.
  EXPECT_EQ(Platform("AuthService/loginV2", "deviceId=tablet" + anna)["cid"].AsText(), town.cid);
}

// Players who want their data deleted are removed from the database.
TEST_F(AccountServicesTest, GivesNewPlayerUnusedIdAfterDeletions) {
  const Account first = SignIn("first");
  const Account other = SignIn("other");
  const Account last = SignIn("last");
  server.Kill();
  // Deletes the oldest and the newest player. If the ids were 1, 2 and 3, the count plus one would
  // give 2, which is taken, and the highest plus one would give 3, which was deleted.
  Database(Folders::Files() + "/server/server.db")
      .Execute("delete from players where cid in (?, ?)", first.cid, last.cid);
  server.Start();
  const std::string id = SignIn("new").cid;
  for (const Account& player : {first, other, last}) EXPECT_NE(id, player.cid);
  EXPECT_EQ(SignIn("other").handle, other.handle);
}

// A code moves one device, then is refused for others, and an unused code expires.
TEST_F(AccountServicesTest, LinksSecondDeviceByCodeOnce) {
  const Account one = SignIn("one");
  const Account two = SignIn("two");
  const Json prepared = Platform("AuthService/prepareAccountLink", one.ByCid() + "&codeLength=16");
  const std::string code = "&code=" + prepared["code"].AsText().value_or("");
  // The prefix "&code=" has 6 characters and codeLength asked for 16, so 22 in all.
  EXPECT_EQ(code.size(), 6U + 16U);
  EXPECT_EQ(Platform("AuthService/createAccountLink", two.ByCid() + "&code=wrong")["status"].AsInt(), 1);
  EXPECT_EQ(Platform("AuthService/createAccountLink", two.ByCid() + code)["cid"].AsText(), one.cid);
  EXPECT_EQ(SignIn("two").handle, one.handle);
  EXPECT_EQ(SignIn("one").handle, one.handle);
  EXPECT_EQ(Platform("AuthService/createAccountLink", SignIn("third").ByCid() + code)["status"].AsInt(), 1);

  const std::string late =
      Platform("AuthService/prepareAccountLink", one.ByCid() + "&codeLength=16")["code"].AsText().value_or("");
  // The lifetime comes from the first code's reply and is used as a duration, not as a point in
  // time. One more than that puts the second code past its end.
  server.Forward(prepared["expireTime"].AsInt().value_or(0) + 1);
  EXPECT_EQ(Platform("AuthService/createAccountLink", SignIn("third").ByCid() + "&code=" + late)["status"].AsInt(), 1);
}

// Names and pictures are checked when set, and what one player sets is then looked up by another.
TEST_F(AccountServicesTest, ValidatesAndPublishesNamesAndPictures) {
  const Account one = SignIn("one");
  const Account two = SignIn("two");
  const auto rename = [&](const std::string& a_name) {
    return Platform("AuthService/setAvatarInfoV2", one.ByCid() + "&playerHandle=" + Listener::Encode(a_name));
  };
  EXPECT_EQ(rename("rival")["status"].AsInt(), 208);
  EXPECT_EQ(rename("  ")["status"].AsInt(), 1007);
  const Json refused = rename("A<b>c");
  EXPECT_EQ(refused["status"].AsInt(), 1007);
  // Positions count from 0: in "A<b>c" the "<" is at 1 and the ">" at 3. The list arrives as text,
  // not as a JSON array.
  EXPECT_EQ(refused["badIndexes"].AsText(), "[1,3]");
  // Spaces around a name are cut off before it is stored and returned. A name of spaces alone is
  // refused above.
  EXPECT_EQ(rename(" Linden ")["playerHandle"].AsText(), "Linden");

  const Json pictures = Platform("AuthService/getAvatarImageList", one.ByCid())["result"];
  const std::string key = pictures[0]["avatarImageKey"].AsText().value_or("");
  const std::string address = pictures[0]["qvAvatarImageUrl"].AsText().value_or("");
  // The value decodes to "../secret", which is not a key from the picture list, so it is refused
  // with 213.
  EXPECT_EQ(Platform("AuthService/setAvatarInfoV2", one.ByCid() + "&avatarImageKey=..%2Fsecret")["status"].AsInt(),
            213);
  Platform("AuthService/setAvatarInfoV2", one.ByCid() + "&avatarImageKey=" + key);
  // The second player searches in lower case and still finds "Linden".
  const Json seen = Platform("AuthService/getAvatarInfo", two.ByCid() + "&playerHandle=linden")["result"][0];
  EXPECT_EQ(seen["playerId"].AsText(), one.handle);
  EXPECT_EQ(seen["qvAvatarImageUrl"].AsText(), address);
  // The published address is absolute, so the server's own part is cut off to get the path. A PNG
  // file starts with one non-text byte followed by the letters "PNG", hence the offset of 1.
  EXPECT_EQ(server.SendRequest(address.substr(server.Address().size()), "").substr(1, 3), "PNG");
}

}  // namespace
}  // namespace qorv
