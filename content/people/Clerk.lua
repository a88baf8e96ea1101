return require "parts/Person".Model "Clerk"
