-- What many scripts use without asking for it.
require 'Audio'
