-- These make global tables, which many scripts use without `require`.
require 'Audio'
require 'Player'
require 'Guild'
require 'EnterGame'
require 'Rpc'
require 'UICtrlManager'
require 'Str'
