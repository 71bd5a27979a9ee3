#include "storage/SecureData.h"

#include <gtest/gtest.h>

#include "foundation/files/Files.h"
#include "platform/device/OS.h"
#include "storage/Encryption.h"
#include "storage/SecureFile.h"

namespace qorv {
namespace {

std::string Hex(const std::string& a_bytes) {
  std::string text;
  for (const char c : a_bytes) {
    for (const int half : {(c >> 4) & 15, c & 15}) text += "0123456789abcdef"[half];
  }
  return text;
}

// If these bytes change, existing encrypted data can no longer be read.
TEST(SecureData, EncryptedFormDoesNotChange) {
  EXPECT_EQ(Hex(*SecureInt(7).EncodedData()), "7caffe33bc0235d3b93d24e6664b6b44");
  EXPECT_EQ(Hex(*SecureFile::Encode("abc")), "454e43595bd89d0093d85d576215f12aa621fcd8");
}

TEST(SecureData, ReadsBackWrittenValues) {
  Decimal price;
  ASSERT_TRUE(Decimal::TryParse("-12.50", price));
  EXPECT_EQ(SecureDecimal(price).Data().ToText(), "-12.50");
  EXPECT_EQ(SecureLong(-5000000000).Data(), -5000000000);
  EXPECT_EQ(SecureFloat(0.1f).Data(), 0.1f);
  EXPECT_EQ(SecureDouble(3).Data(), 3.0);
  EXPECT_TRUE(SecureBool(true).Data());
  EXPECT_EQ(SecureInt().Data(), 0);
  for (const size_t length : {1u, 127u, 128u, 40000u}) {
    const std::string text(length, 'x');
    EXPECT_EQ(SecureString(text).Data(), text);
  }
  EXPECT_FALSE(SecureString("").GetData());
}

TEST(SecureData, ReturnsNulloptForDamagedData) {
  SecureDecimal value;
  value.SetEncodedData(Encryption::Encode("short", Encryption::KeyType::GLOBAL));
  EXPECT_FALSE(value.GetData());
  SecureString text;
  text.SetEncodedData(Encryption::Encode("\xff", Encryption::KeyType::GLOBAL));
  EXPECT_FALSE(text.GetData());
  text.SetEncodedData(Encryption::Encode("\x20 too short", Encryption::KeyType::GLOBAL));
  EXPECT_FALSE(text.GetData());
  text.SetEncodedData("no cipher text");
  EXPECT_FALSE(text.GetData());
}

TEST(SecureData, ReturnsNulloptIfTheDeviceKeyIsUnreadable) {
  Files::MakeFolders(OS::GetStableFilesDirectory() + "/PassKey.bin/folder");
  SecureInt value = 5;
  EXPECT_EQ(value, 5);
  value.SetEncodedData("no cipher text");
  EXPECT_FALSE(value.GetData());
}

TEST(Encryption, KeepsTheDeviceKeyOfOlderClients) {
  const std::string folder = OS::GetStableFilesDirectory();
  Files::Replace(folder + "/UUID.txt", "0f8fad5b-d9cb-469f-a165-70867728950e");
  EXPECT_EQ(Encryption::GetDeviceKey(), "0f8fad5b-d9cb-469f-a165-70867728950e");
  EXPECT_FALSE(Files::Exists(folder + "/UUID.txt"));
  EXPECT_EQ(Encryption::Decode(Files::Read(folder + "/PassKey.bin"), Encryption::KeyType::GLOBAL),
            "0f8fad5b-d9cb-469f-a165-70867728950e");
}

TEST(SecureFile, SkipsFilesThatAlreadyHaveTheRequestedForm) {
  const std::string path = OS::GetStableFilesDirectory() + "/list";
  Files::Replace(path, "plain");
  EXPECT_FALSE(SecureFile::DecodeFile(path));
  EXPECT_TRUE(SecureFile::EncodeFile(path));
  EXPECT_FALSE(SecureFile::EncodeFile(path));
  EXPECT_TRUE(SecureFile::DecodeFile(path));
  EXPECT_EQ(Files::Read(path), "plain");
  Files::Replace(path, "ENCY damaged");
  EXPECT_FALSE(SecureFile::DecodeFile(path));
  EXPECT_EQ(Files::Read(path), "ENCY damaged");
}

}  // namespace
}  // namespace qorv
