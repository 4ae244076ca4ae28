#include "Fuzz.h"
#include "config/vesk/features/VeskFeature.h"
#include "config/vesk/helper/VeskDataSaveWrapper.h"

namespace quillon {

/// The file with the features of earlier answers, as it lies on the disk and decrypted.
void TryText(std::string_view text) {
  const Cipher cipher{"01234567890123456789012345678901", "0123456789012345"};
  Try([&] { VeskDataSaveWrapper::Decrypt(cipher, text); });
  Demand(VeskDataSaveWrapper::Decrypt(cipher, VeskDataSaveWrapper::Encrypt(cipher, text)) == text);

  // What was written once is written the same ever after.
  const std::vector<std::string> keys = {"a", "b"};
  const std::string kept = ToJson(VeskFeature::GetFeatureResult(text, keys), JsonNulls::LeftOut);
  Demand(ToJson(VeskFeature::GetFeatureResult(kept, keys), JsonNulls::LeftOut) == kept);
}

}  // namespace quillon
