/*
 * Checks what a profile learns from its machine: identifiers that are made once and kept in
 * device.txt, the language taken from the environment, and which addresses may be opened. Several
 * profiles on one folder play the part of several starts.
 */
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/system/Files.h"
#include "engine/system/PlatformProfile.h"
#include "engine/system/Workers.h"
#include "support/TemporaryFolder.h"

namespace quillon {

TEST(PlatformProfile, ADeviceKeepsItsIdentifiers) {
  TemporaryFolder folder;
  Workers workers(1);
  Files files(folder.Path(), folder.Path(), workers);
  LogCapture log;

  PlatformProfile first, second;
  first.LoadDeviceIds(files);
  second.LoadDeviceIds(files);
  EXPECT_EQ(first.DeviceId.size(), 36u);
  EXPECT_NE(first.DeviceId, first.AdvertisingId);
  EXPECT_EQ(second.DeviceId, first.DeviceId);
  EXPECT_EQ(second.AdvertisingId, first.AdvertisingId);
  EXPECT_TRUE(log.Warnings().empty());

  files.Write("device.txt", "damaged");
  second.LoadDeviceIds(files);
  EXPECT_EQ(log.Warnings().size(), 1u);
  // The second profile has replaced the damaged file, so reading it now gives the first one the
  // same new identifiers.
  first.LoadDeviceIds(files);
  EXPECT_EQ(first.DeviceId, second.DeviceId);
}

TEST(PlatformProfile, IdentifiersThatCannotBeReadNowAreKeptForLater) {
  TemporaryFolder folder;
  Workers workers(1);
  Files files(folder.Path(), folder.Path(), workers);
  PlatformProfile first, second, third;
  first.LoadDeviceIds(files);
  LogCapture log;
  const auto size = std::filesystem::file_size(folder / "device.txt");
  // Growing a file leaves its bytes in place and adds zeros, so it is too large to read but
  // nothing in it is lost.
  std::filesystem::resize_file(folder / "device.txt", LargestFile + 1);  // as unreadable as another user's
  second.LoadDeviceIds(files);
  EXPECT_EQ(second.DeviceId.size(), 36u);
  EXPECT_NE(second.DeviceId, first.DeviceId);
  EXPECT_EQ(log.Warnings().size(), 2u);

  // Cut back to its old size, the file has its first content again, provided the second start did
  // not write over it.
  std::filesystem::resize_file(folder / "device.txt", size);
  third.LoadDeviceIds(files);
  EXPECT_EQ(third.DeviceId, first.DeviceId);
}

TEST(PlatformProfile, SpeaksTheLanguageOfTheDesktop) {
  const char* before = std::getenv("LC_ALL");
  // A copy, because the pointer from getenv may no longer hold after setenv.
  const std::string kept = before ? before : "";
  // The language has to end after two letters: "kok" begins like "ko" but is another one, and
  // gives "en" like all that is unknown here.
  for (const auto& [desktop, language] : {std::pair("ko_KR.UTF-8", "ko"),
                                          {"ja.UTF-8", "ja"},
                                          {"ja", "ja"},
                                          {"ko@dialect", "ko"},
                                          {"kok_IN", "en"},
                                          {"C", "en"}}) {
    setenv("LC_ALL", desktop, 1);
    EXPECT_EQ(PlatformProfile::OfThisMachine().Locale, language) << desktop;
  }
  before ? setenv("LC_ALL", kept.c_str(), 1) : unsetenv("LC_ALL");
}

TEST(PlatformProfile, OpensOnlyPagesAndMails) {
  LogCapture log;
  PlatformProfile profile;
  std::vector<std::string> shown;
  // Takes the place of the real opener, so that no browser starts and the addresses can be
  // compared.
  profile.UrlOpener = [&](const std::string& url) { shown.push_back(url); };
  for (const char* url : {"https://example.com", "mailto:help@example.com", "file:///etc/hostname", "-x"})
    profile.OpenUrl(url);
  EXPECT_EQ(shown, (std::vector<std::string>{"https://example.com", "mailto:help@example.com"}));
}

}  // namespace quillon
