-- What this build of the client is made with.
return ClientConfig {
    GameID = "meadow", IncludeAssetBundle = true, LogoType = 1, LogoText = "Little Meadow", TransportKey = "dewdrops",
    ReviewUI = "store",
    Languages = {"English", "Chinese", "ChineseTraditional", "German", "Korean", "Thai"},
}
