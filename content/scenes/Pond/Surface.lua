-- The surface of the water. The waves move every corner, so nothing else may have this mesh.
return require "parts/Grid" {Rows = 50, Columns = 32, From = -9, To = 50}
