#pragma once

#include <string>

// A self-signed certificate for a server at "localhost" or 127.0.0.1, and its key. Only tests trust it.
inline const std::string OwnCertificate = R"(-----BEGIN CERTIFICATE-----
MIIBBzCBuqADAgECAgEBMAUGAytlcDAUMRIwEAYDVQQDDAlsb2NhbGhvc3QwIBcN
MDIwNTEyMDAzNDEyWhgPMjEyNjEyMDgwMDM0MTJaMBQxEjAQBgNVBAMMCWxvY2Fs
aG9zdDAqMAUGAytlcAMhADft8tiVJPq3eNY+6CsNAM1Mdi6I3QYlBJ5RWVYO74pr
oy8wLTAaBgNVHREEEzARgglsb2NhbGhvc3SHBH8AAAEwDwYDVR0TAQH/BAUwAwEB
/zAFBgMrZXADQQBZP+RxSPRSuJ5xtmfZIwlLvy58GgErWqLvfY4A2ePrMHtOtDm/
5zGUQ5gbjpUig8knZV6vqaPgI2f8IkJS+qUG
-----END CERTIFICATE-----
)";
inline const std::string OwnKey = R"(-----BEGIN PRIVATE KEY-----
MC4CAQAwBQYDK2VwBCIEIMxR6BTHUp18pEra930n1PCVT16UTd82gGmz+5IZktwc
-----END PRIVATE KEY-----
)";
