-- For waves, which move every corner. Nothing else may have this mesh.
return require "parts/Grid" {Rows = 50, Columns = 32, From = -9, To = 50}
