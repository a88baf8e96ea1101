-- The settings of this build of the client.
return ClientConfig {
    Title = "Little Meadow", GameID = "meadow", IncludeAssetBundle = true, LogoType = 1, LogoText = "Little Meadow", TransportKey = "dewdrops",
    ReviewUI = "store",
    Languages = {"English", "Chinese", "ChineseTraditional", "German", "Korean", "Thai"},
}
