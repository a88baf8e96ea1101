-- What many scripts use without asking for it.
require 'Audio'
require 'Player'
require 'Guild'
require 'EnterGame'
require 'Rpc'
require 'UICtrlManager'
require 'Str'
