/*
 * Compares digests with well-known test vectors: the plain hashes are written as lowercase hex,
 * the HMAC as Base64.
 */
#include "utils/HashUtilities.h"

#include <gtest/gtest.h>

TEST(HashUtilities, MakesDigests) {
    using namespace HashUtilities;
    EXPECT_EQ(Sha1Hash("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
    // The second argument is appended to the first before hashing.
    EXPECT_EQ(Sha1Hash("a", "bc"), Sha1Hash("abc"));
    EXPECT_EQ(Md5Hash(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(Hash("abc", "", HashAlgorithm::Sha256),
              "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(SHA256HMAC("what do ya want for nothing?", "Jefe"),
              "W9zBRr9gdU5qBCQmCJV1x1oAPwidJzmDnexYuWTsOEM=");
}
